import { Component, computed, inject, input, output } from '@angular/core';
import { ZuvCard, ZuvMenu, ZuvMenuItem } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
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
export type StructurePositionDetails = Record<string, Pick<Structure, 'positionCount' | 'openPositionCount'>>;

@Component({
  selector: 'bs-pa-tree-list-card',
  imports: [PlaSharedModule, StructureStatusComponent, ZuvCard, ZuvMenu, ZuvMenuItem],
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
          <dt>
            {{
              (isDeactivated()
                ? 'cxhr.positionStructure.cardListPage.deactivatedOn'
                : 'cxhr.positionStructure.cardListPage.dateModified'
              ) | translate
            }}
          </dt>
          <dd>{{ structure.updatedOn | plaDate }}</dd>
          @if (structurePositionDetails()[structure.id]; as details) {
            <dt>{{ 'cxhr.positionStructure.positions' | translate }}</dt>
            <dd>{{ details.positionCount | plaNumber }}</dd>
            <dt>{{ 'cxhr.positionStructure.cardListPage.openPositions' | translate }}</dt>
            <dd>{{ details.openPositionCount | plaNumber }}</dd>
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
            <zuv-button
              emphasis="low"
              iconOnly
              aria-haspopup="menu"
              [disabled]="isImporting()"
              [attr.aria-label]="'cxhr.positionStructure.actionsFor' | translate: { name: structure.title }"
              (click)="menuListPopover.present($event)">
              <zuv-icon slot="icon-only" name="menu-overflow" />
            </zuv-button>
            <zuv-menu #menuListPopover (zuvMenuChanged)="choose($event.detail.value)">
              @if (structure.status === 'PUBLISHED') {
                <zuv-menu-item value="deactivateStructure">{{
                  'cxhr.positionStructure.cardListPage.deactivateStructure' | translate
                }}</zuv-menu-item>
              }
              <zuv-menu-item value="deleteStructure">{{
                'cxhr.positionStructure.removeLabel' | translate
              }}</zuv-menu-item>
            </zuv-menu>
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
      align-items: center;
      justify-content: space-between;
      gap: var(--zuv_ref_spacing_08);
    }

    zuv-menu {
      display: none;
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

  readonly canAddEditBSTree = input(false);
  readonly cardData = input.required<Structure>();
  readonly structurePositionDetails = input<StructurePositionDetails>({});
  readonly importStatus = input<string>();
  readonly deactivateTreeEvent = output<Structure>();
  readonly deleteTreeEvent = output<Structure>();

  protected readonly isDeactivated = computed(() => this.cardData().status === 'DEACTIVATED');
  protected readonly isImporting = computed(() => this.importStatus() === IMPORT_IN_PROGRESS);

  /** Until a structure has its tree, its settings show how the generation stands. */
  protected view(): void {
    const { id, status } = this.cardData();
    if (isStableStatus(status)) this.navigation.go(BS_TREE_STRUCTURE, { structureId: id });
    else this.navigation.go(BS_STRUCTURE_SETTINGS, { id });
  }

  protected choose(value: unknown): void {
    if (value === 'deactivateStructure') this.deactivateTreeEvent.emit(this.cardData());
    if (value === 'deleteStructure') this.deleteTreeEvent.emit(this.cardData());
  }
}
