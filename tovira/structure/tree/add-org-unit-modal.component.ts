/*
 * Lets the user choose an org unit to add below a node of the tree. The owner supplies the picked
 * level and the units, and calls `present()` to open the dialog, which shows a spinner until the
 * units are there. A selection enables the confirm button, and confirming emits the unit for the
 * owner to add. If loading fails, an error dialog takes the place of this one.
 */
import { Component, input, output, signal, viewChild, type OnChanges, type SimpleChanges } from '@angular/core';
import {
  ZuvInputContainer,
  ZuvLabel,
  ZuvProgressCircular,
  ZuvSelect,
  ZuvSelectOption,
} from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import type { BusinessStructureNode, ChosenOrgUnit, OrgTypeRule, OrgUnit } from '../core';
import { ConfirmDialogComponent } from '../shared';

/** An org level that was picked to be added below a node. */
export interface OrgTypeMenuEvent {
  node: BusinessStructureNode;
  /**
   * The picked level, not a DOM event. Its title becomes the label of the select.
   */
  event: OrgTypeRule;
}

@Component({
  selector: 'bs-pa-add-org-unit-modal',
  imports: [
    ConfirmDialogComponent,
    TranslatePipe,
    ZuvInputContainer,
    ZuvLabel,
    ZuvProgressCircular,
    ZuvSelect,
    ZuvSelectOption,
  ],
  template: `
    <bs-pa-confirm-dialog
      #modal
      [header]="
        'cxhr.positionStructure.structuresTree.addBelow' | translate: { name: menuClickEvent()?.node?.name ?? '' }
      "
      [confirmLabel]="'cxhr.positionStructure.structuresTree.menuAddLink' | translate"
      [confirmDisabled]="!chosen()"
      (confirmed)="confirm()">
      @if (bsRulesUnitData(); as units) {
        <zuv-input-container>
          <zuv-label>{{ menuClickEvent()?.event?.translation?.title }}</zuv-label>
          <zuv-select #select (zuvChange)="handleOrgUnitSelection($event)">
            @for (unit of units; track trackByUnitData(unit)) {
              <zuv-select-option [label]="unit.orgUnitName" [value]="unit.orgUnitId" />
            }
          </zuv-select>
        </zuv-input-container>
        @if (!units.length) {
          <p class="quiet">{{ 'cxhr.positionStructure.structuresTree.noUnitsLeft' | translate }}</p>
        }
      } @else if (menuClickEvent()) {
        <div class="waiting" role="status">
          <zuv-progress-circular indeterminate aria-hidden="true" />
          <p>{{ loadingMessage | translate }}</p>
        </div>
      }
    </bs-pa-confirm-dialog>
    <bs-pa-confirm-dialog #errorModal [header]="'cxhr.positionStructure.structuresDataError.heading' | translate">
      {{ 'cxhr.positionStructure.structuresDataError.errorTextMessage' | translate }}
    </bs-pa-confirm-dialog>
  `,
  styleUrl: '../shared/page.css',
})
export class AddOrgUnitModalComponent implements OnChanges {
  readonly menuClickEvent = input<OrgTypeMenuEvent>();
  /** None while they load. */
  readonly bsRulesUnitData = input<readonly OrgUnit[]>();
  readonly hasError = input(false);
  readonly orgUnitChosen = output<ChosenOrgUnit>();

  private readonly modal = viewChild.required<ConfirmDialogComponent>('modal');
  private readonly errorModal = viewChild.required<ConfirmDialogComponent>('errorModal');
  protected readonly loadingMessage = 'cxhr.positionStructure.structuresTree.loadingUnits';
  protected readonly chosen = signal<OrgUnit | undefined>(undefined);

  /**
   * Only a later change to true counts. During the first change the view doesn't exist yet, and
   * reading the required view children would throw. The input must return to false before another
   * failure can open the error dialog again.
   */
  ngOnChanges({ hasError }: SimpleChanges): void {
    if (!hasError?.currentValue || hasError.firstChange) return;
    this.modal().dismiss();
    this.errorModal().present();
  }

  present(): void {
    // The component stays in place between uses. Without this, the unit chosen last time would
    // keep the confirm button enabled.
    this.chosen.set(undefined);
    this.modal().present();
  }

  protected trackByUnitData({ orgUnitId }: OrgUnit): string {
    return orgUnitId;
  }

  protected handleOrgUnitSelection({ detail }: CustomEvent<{ value: unknown }>): void {
    // The select reports only an id, so the unit is looked up in the current list. An id that
    // isn't in the list, or a list that is missing, clears the choice and disables the button
    // again.
    this.chosen.set(this.bsRulesUnitData()?.find(({ orgUnitId }) => orgUnitId === detail.value));
  }

  protected confirm(): void {
    // The assertion relies on `confirmDisabled`, which is true as long as nothing is chosen.
    const { orgUnitId, orgUnitCode, orgUnitName } = this.chosen()!;
    this.orgUnitChosen.emit({ orgUnitId, orgUnitCode, orgUnitTitle: orgUnitName });
  }
}
