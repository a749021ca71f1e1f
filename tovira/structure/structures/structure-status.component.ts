import { Component, computed, input } from '@angular/core';
import { PlaSharedModule, type StatusTone } from '@tovira/ui';
import type { StructureStatus } from '../core';

const LOOKS: Record<StructureStatus, [key: string, tone: StatusTone]> = {
  PUBLISHED: ['cxhr.positionStructure.cardListPage.publishStatus', 'success'],
  DRAFT: ['cxhr.positionStructure.cardListPage.draftStatus', 'info'],
  DEACTIVATED: ['cxhr.positionStructure.cardListPage.deactivatedStatus', 'neutral'],
  GEN_IN_PROGRESS: ['cxhr.positionStructure.cardListPage.generatingStatus', 'warning'],
  GENERATIONCOMPLETED: ['cxhr.positionStructure.cardListPage.generatingStatus', 'warning'],
  GENERATIONFAILED: ['cxhr.positionStructure.cardListPage.generationFailedStatus', 'danger'],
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
