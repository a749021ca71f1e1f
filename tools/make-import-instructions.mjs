// Writes the two instruction documents of the job relationship import. Run "npm run write:import-instructions" after changing their words.
import { writeFile } from 'node:fs/promises';
import { makePdf } from '../stand-ins/servers/pdf.ts';

/**
 * Each key ends the name of a document, so renaming one writes a new file and leaves the old one
 * in place. The example rows are a Tov job and its Velquist job, and must obey their rule: under
 * `1_to_1` no Velquist job comes twice, while under `Many_to_1` both Tov jobs lead to "Baker".
 */
const KINDS = {
  '1_to_1': {
    subtitle: '1 to 1 Job Relationship',
    rule: 'Each Tov job is related to one Velquist job, and each Velquist job to one Tov job. A row fails when its Velquist job is related to another Tov job, also by an earlier row of the same file.',
    example: ['Baker,Baker', 'Night Baker,Weekend Cover'],
  },
  Many_to_1: {
    subtitle: 'Many to 1 Job Relationship',
    rule: 'Each Tov job is related to one Velquist job. Several Tov jobs may be related to the same Velquist job.',
    example: ['Baker,Baker', 'Night Baker,Baker'],
  },
};

for (const [kind, { subtitle, rule, example }] of Object.entries(KINDS)) {
  // Only the rule and the example rows differ between the documents; a change to the other words
  // reaches both.
  const sections = [
    { paragraphs: [rule] },
    {
      heading: 'Steps',
      paragraphs: [
        '1. Download the template and unpack it. "Job relationships.csv" lists your Tov jobs with their present relationships; "Velquist jobs.csv" lists the jobs to choose from.',
        '2. Fill in the column "Velquist Job", with the values exactly as the list gives them. A value replaces the present relationship; a row without one changes nothing.',
        '3. Keep the first line as it is, and save the file as CSV in UTF-8, with commas between the columns. It must be smaller than 2MB.',
        '4. Upload the file. No relationship can be changed while the import is in progress.',
      ],
    },
    { heading: 'Example', paragraphs: ['Tov Job,Velquist Job', ...example] },
    {
      heading: 'Errors',
      paragraphs: [
        'Good rows are imported also when others fail. "Download Import Errors" gives the rows that failed, each with its reason. Correct them in that file and upload it again.',
      ],
    },
  ];
  // The path starts from this script, so the working directory doesn't matter. The PDF is made
  // before the file is opened: if that fails, the previous document stays as it was.
  await writeFile(
    new URL(`../tovira/assets/ZUV_import_Jobs_Relationships_Instructions_${kind}.pdf`, import.meta.url),
    await makePdf({ title: 'Importing job relationships', subtitle, sections }),
  );
}
