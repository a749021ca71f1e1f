import { formatDate } from '@angular/common';
import { DOCUMENT, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { injectSaveFile } from '../../shared/save-file';
import { JobRelationshipType } from '../core';

export const APPLICATION_ZIP = 'application/zip';
export const APPLICATION_CSV = 'text/csv';

const INSTRUCTIONS = {
  [JobRelationshipType.oneToOne]: 'assets/ZUV_import_Jobs_Relationships_Instructions_1_to_1.pdf',
  [JobRelationshipType.manyToOne]: 'assets/ZUV_import_Jobs_Relationships_Instructions_Many_to_1.pdf',
};

/** Saves the files of job mapping under their names. An empty file is not saved. */
export function injectJobFiles() {
  const document = inject(DOCUMENT);
  const translation = inject(TranslationService);
  const saveFile = injectSaveFile();

  const save = (content: Blob | null, type: string, hyphen: string, extension: string) => {
    if (!content?.size) return;
    const today = formatDate(new Date(), 'MMM-dd-yyyy', 'en-US');
    const name = `${translation.instant('cxhr.job.jobRelationships')}${hyphen}${today}${extension}`;
    saveFile(new Blob([content], { type }), name);
  };

  return {
    saveZip: (content: Blob | null) => save(content, APPLICATION_ZIP, ' - ', '.zip'),
    saveCsv: (content: Blob | null) => save(content, APPLICATION_CSV, '-', '.csv'),
    saveInstructions(kind: JobRelationshipType): void {
      const download = translation.instant('cxhr.job.import.instructions');
      Object.assign(document.createElement('a'), { href: INSTRUCTIONS[kind], download }).click();
    },
  };
}
