import { Component, computed, inject, input, output } from '@angular/core';
import { ZuvCard } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { PlaSharedModule } from '@tovira/ui';
import { ActionMenuService } from '@tovira/ui/option-selector';
import {
  BS_STRUCTURE_SETTINGS,
  BS_TREE_STRUCTURE,
  IMPORT_IN_PROGRESS,
  StructureNavigation,
  isStableStatus,
  type Structure,
} from '../../core';
import { StructureStatusComponent } from '../structure-status.component';

/** By structure id. */
type StructurePositionDetails = Record<string, Pick<Structure, 'positionCount' | 'openPositionCount'>>;

@Component({
  selector: 'bs-pa-tree-list-card',
  imports: [PlaSharedModule, StructureStatusComponent, ZuvCard],
  template: `
    @let structure = cardData();
    <zuv-card hasBorder nonActionable>
      <div class="body">
        <div class="top">
          <h3>{{ structure.title }}</h3>
          <bs-pa-structure-status [status]="structure.status" />
        </div>
        <p class="quiet">{{ structure.description }}</p>
        <dl>
          @if (structure.updatedOn) {
            <dt>
              {{
                (isDeactivated()
                  ? 'cxhr.positionStructure.cardListPage.deactivatedOn'
                  : 'cxhr.positionStructure.cardListPage.dateModified'
                ) | translate
              }}
            </dt>
            <dd>{{ structure.updatedOn | plaDate }}</dd>
          }
          @if (structurePositionDetails()[structure.id]; as details) {
            @if (details.positionCount !== undefined) {
              <dt>{{ 'cxhr.positionStructure.positions' | translate }}</dt>
              <dd>{{ details.positionCount | plaNumber }}</dd>
            }
            @if (details.openPositionCount !== undefined) {
              <dt>{{ 'cxhr.positionStructure.cardListPage.openPositions' | translate }}</dt>
              <dd>{{ details.openPositionCount | plaNumber }}</dd>
            }
          }
        </dl>
        @if (isImporting()) {
          <p class="quiet">{{ 'cxhr.positionStructure.importPageError.uploadAlreadyInProgress' | translate }}</p>
        }
        <div class="top">
          <zuv-button
            emphasis="mid"
            [attr.aria-label]="
              'cxhr.positionStructure.cardListPage.viewStructure' | translate: { title: structure.title }
            "
            (zuvMenuTrigger)="view()">
            {{ 'cxhr.positionStructure.cardListPage.view' | translate }}
          </zuv-button>
          @if (canAddEditBSTree() && !isDeactivated()) {
            @if (canDeactivate()) {
              <zuv-button
                emphasis="low"
                iconOnly
                aria-haspopup="menu"
                [disabled]="isImporting()"
                [attr.aria-label]="'cxhr.positionStructure.actionsFor' | translate: { name: structure.title }"
                (zuvMenuTrigger)="openMenu()">
                <zuv-icon slot="icon-only" name="menu-overflow" />
              </zuv-button>
            } @else {
              <zuv-button
                emphasis="low"
                [disabled]="isImporting()"
                (zuvMenuTrigger)="deleteTreeEvent.emit(structure)"
                >{{ 'cxhr.positionStructure.removeLabel' | translate }}</zuv-button
              >
            }
          }
        </div>
      </div>
    </zuv-card>
  `,
  styleUrl: '../../shared/page.css',
  styles: `
    .body {
      padding: var(--zuv_ref_spacing_16);
    }

    .top {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--zuv_ref_spacing_08);
    }

    h3 {
      margin: 0;
      font-size: 1.0625rem;
      font-weight: 600;
      overflow-wrap: anywhere;
    }

    dl {
      display: grid;
      grid-template-columns: 1fr auto;
      gap: var(--zuv_ref_spacing_04) var(--zuv_ref_spacing_16);
    }

    dd {
      margin: 0;
      font-weight: 600;
      text-align: end;
    }
  `,
})
export class TreeListCardComponent {
  private readonly navigation = inject(StructureNavigation);
  private readonly menus = inject(ActionMenuService);
  private readonly translation = inject(TranslationService);

  readonly canAddEditBSTree = input(false);
  readonly cardData = input.required<Structure>();
  readonly structurePositionDetails = input<StructurePositionDetails>({});
  readonly importStatus = input<string>();
  readonly deactivateTreeEvent = output<Structure>();
  readonly deleteTreeEvent = output<Structure>();

  protected readonly canDeactivate = computed(() => this.cardData().status === 'PUBLISHED');
  protected readonly isDeactivated = computed(() => this.cardData().status === 'DEACTIVATED');
  protected readonly isImporting = computed(() => this.importStatus() === IMPORT_IN_PROGRESS);

  /** Until its tree has been generated, the settings page shows the progress. */
  protected view(): void {
    const { id, status } = this.cardData();
    if (isStableStatus(status)) this.navigation.go(BS_TREE_STRUCTURE, { structureId: id });
    else this.navigation.go(BS_STRUCTURE_SETTINGS, { id });
  }

  protected async openMenu(): Promise<void> {
    const structure = this.cardData();
    const choice = await this.menus.show({
      title: structure.title,
      menuOptions: [
        {
          uid: this.deactivateTreeEvent,
          title: this.translation.instant('cxhr.positionStructure.cardListPage.deactivateStructure'),
        },
        {
          uid: this.deleteTreeEvent,
          title: this.translation.instant('cxhr.positionStructure.removeLabel'),
          isDestructive: true,
        },
      ],
    });
    choice?.emit(structure);
  }
}
