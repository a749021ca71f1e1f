/*
 * Saves downloads for job mapping under translated file names: exports that the caller already
 * holds as blobs, and instruction PDFs fetched from the app's assets. Both paths end in the same
 * file saver. injectJobFiles calls inject(), so it must run in an injection context; the functions
 * it returns can be called later.
 */
import { formatDate } from '@angular/common';
import { inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { FileSaverService } from '@frame/storage';
import { JobRelationshipType } from '../core';

export const APPLICATION_ZIP = 'application/zip';
export const APPLICATION_CSV = 'text/csv';

const INSTRUCTIONS = {
  [JobRelationshipType.oneToOne]: 'assets/ZUV_import_Jobs_Relationships_Instructions_1_to_1.pdf',
  [JobRelationshipType.manyToOne]: 'assets/ZUV_import_Jobs_Relationships_Instructions_Many_to_1.pdf',
};

/** Downloads the files of job mapping. An empty file isn't saved. */
export function injectJobFiles() {
  const translation = inject(TranslationService);
  const files = inject(FileSaverService);

  const save = async (content: Blob | null, type: string, hyphen: string, extension: string) => {
    if (!content?.size) return;
    const today = formatDate(new Date(), 'MMM-dd-yyyy', 'en-US');
    const name = `${translation.instant('cxhr.job.jobRelationships')}${hyphen}${today}${extension}`;
    // The new blob carries the stated MIME type, whatever type the content came with.
    await files.save(name, new Blob([content], { type }));
  };

  return {
    saveZip: (content: Blob | null) => save(content, APPLICATION_ZIP, ' - ', '.zip'),
    saveCsv: (content: Blob | null) => save(content, APPLICATION_CSV, '-', '.csv'),
    async saveInstructions(kind: JobRelationshipType): Promise<void> {
      const response = await fetch(INSTRUCTIONS[kind]);
      // fetch resolves on a 404 too, so without this check an error response would be saved as the
      // instructions.
      if (!response.ok) throw new Error(`${INSTRUCTIONS[kind]} could not be loaded: HTTP ${response.status}`);
      await files.save(translation.instant('cxhr.job.import.instructions'), await response.blob());
    },
  };
}
