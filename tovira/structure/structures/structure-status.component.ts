/*
 * Shows the status of a structure as a translated label with a tone. The required input picks a
 * pair of translation key and tone from a fixed table, and the template hands one to the translate
 * pipe and the other to the label.
 */
import { Component, computed, input } from '@angular/core';
import { PlaSharedModule, STATUS_TONES, type StatusTone } from '@tovira/ui';
import type { StructureStatus } from '../core';

/**
 * GENERATIONCOMPLETED has the same key and tone as GEN_IN_PROGRESS, so users can't tell the two
 * apart. A status without an entry here doesn't compile.
 */
const LOOKS: Record<StructureStatus, [key: string, tone: StatusTone]> = {
  PUBLISHED: ['cxhr.positionStructure.cardListPage.publishStatus', STATUS_TONES.done],
  DRAFT: ['cxhr.positionStructure.cardListPage.draftStatus', STATUS_TONES.draft],
  DEACTIVATED: ['cxhr.positionStructure.cardListPage.deactivatedStatus', STATUS_TONES.inactive],
  GEN_IN_PROGRESS: ['cxhr.positionStructure.cardListPage.generatingStatus', STATUS_TONES.inProgress],
  GENERATIONCOMPLETED: ['cxhr.positionStructure.cardListPage.generatingStatus', STATUS_TONES.inProgress],
  GENERATIONFAILED: ['cxhr.positionStructure.cardListPage.generationFailedStatus', STATUS_TONES.failed],
};

@Component({
  selector: 'bs-pa-structure-status',
  imports: [PlaSharedModule],
  template: '<pla-status [tone]="look()[1]">{{ look()[0] | translate }}</pla-status>',
})
export class StructureStatusComponent {
  readonly status = input.required<StructureStatus>();

  protected readonly look = computed(() => LOOKS[this.status()]);
}
