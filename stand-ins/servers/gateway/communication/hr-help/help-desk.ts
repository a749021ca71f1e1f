/*
 * Keeps one user's HR requests, drafts and uploaded files in memory and fills them with examples.
 * A file is uploaded first and then named by its id in a request body; `open` creates a case and
 * hands the body to `change`, which checks it against the form and stores it. Failures are thrown
 * as refusals with an HTTP status. Drafts and requests share the list `cases` and differ only in
 * their status, which also decides whether required answers may be missing.
 */
import { randomUUID } from 'node:crypto';
import { hoursAgo, paidPeriods, addDays, today, type User } from '@stand-ins/records';
import { FORMS, type HelpForm } from '@stand-ins/records/hr-help';
import {
  FieldType,
  RequestStatus,
  isFieldVisible,
  type Attachment,
  type RequestBody,
  type RequestComment,
} from '@tovira/communication/knowledge-base/knowledge-base-api';
import { Refusal } from '../../../problem';

export interface Upload extends Attachment {
  type: string;
  bytes: Buffer;
}

/** A request or a draft. */
export interface Case {
  id: string;
  /** Missing if HR has opened the request, after a call for example. */
  form?: HelpForm;
  status: RequestStatus;
  number: number;
  /**
   * Values by the slug of the form's field. A field for files holds records with `id` and
   * `filename`.
   */
  answers: Record<string, unknown[]>;
  attachments: Attachment[];
  /** Newest first. */
  comments: RequestComment[];
  updatedAt: Date;
}

/** The help desk puts its reasons into the title as JSON. */
export const refusal = (status: number, message: string) =>
  new Refusal(status, { type: '/error.hrsd', title: JSON.stringify({ message }) });

const HR = { name: 'Maren Holloway' };
const OLD_QUESTIONS = [
  'Letter for my landlord',
  'Parking permit',
  'Change of surname',
  'Locker key',
  'Training budget',
  'Safety shoes',
];

/** One user's requests, drafts and uploads. */
export class HelpDesk {
  /** Newest first. */
  cases: Case[] = [];
  /**
   * Separate from the cases, so a file exists before a case refers to it and stays when the case
   * is removed. Ids from another user's help desk are not found here.
   */
  private readonly uploads = new Map<string, Upload>();
  private lastNumber = 4100;

  constructor(private readonly user: User) {
    // The fields above are initialised before this runs, which `seed` needs, since it fills
    // `cases` and `uploads`. A new hire starts with an empty list, and their first case gets
    // number 4101.
    if (!user.isNewHire) this.seed();
  }

  upload(name: string, type: string, bytes: Buffer): Upload {
    const upload = { id: randomUUID(), name, type, bytes };
    this.uploads.set(upload.id, upload);
    return upload;
  }

  uploadOf(id: string): Upload {
    const upload = this.uploads.get(id);
    if (!upload) throw refusal(404, 'There is no such file.');
    return upload;
  }

  attachmentsOf(list: RequestBody['attachments'] = []): Attachment[] {
    // The name comes from the stored upload, and an unknown id ends the whole call with a 404.
    return list.map(({ upload_id }) => ({ id: upload_id, name: this.uploadOf(upload_id).name }));
  }

  find(id: string, isDraft = false): Case {
    // The draft state must match too: the id of a draft is not found as a request, nor the other
    // way round.
    const found = this.cases.find(known => known.id === id && (known.status === RequestStatus.DRAFT) === isDraft);
    if (!found) throw refusal(404, `There is no such ${isDraft ? 'draft' : 'request'}.`);
    return found;
  }

  remove(gone: Case): void {
    this.cases = this.cases.filter(other => other !== gone);
  }

  open(body: RequestBody, status: RequestStatus): Case {
    const form = FORMS.find(({ id }) => id === body.form_id);
    if (!form) throw refusal(404, 'There is no such form.');
    const opened: Case = {
      id: randomUUID(),
      form,
      status,
      number: 0,
      answers: {},
      attachments: [],
      comments: [],
      updatedAt: new Date(),
    };
    // The status is already set, so required answers are enforced here unless this is a draft. If
    // `change` throws, the case has neither used up a number nor entered the list.
    this.change(opened, body);
    opened.number = ++this.lastNumber;
    this.cases.unshift(opened);
    return opened;
  }

  /** Saves the answers in the body and adds its files. Only a draft may lack required answers. */
  change(changed: Case, { form_data, attachments }: RequestBody): void {
    if (!changed.form) throw refusal(409, 'This request has no form.');
    const definition = changed.form.form_definition;
    const { fields } = definition;
    // Works on a copy, so a refusal further down leaves the case as it was. Fields that the body
    // doesn't mention keep their earlier values.
    const answers = { ...changed.answers };
    for (const { field_id, values } of form_data) {
      const field = fields.find(({ slug }) => slug === field_id);
      if (!field) throw refusal(422, `The form has no field "${field_id}".`);
      // Other values are stored as sent, but those of a file field are references to uploads,
      // which are looked up and reduced to id and file name.
      if (field.type_id !== FieldType.FILE) answers[field_id] = values;
      else
        answers[field_id] = this.attachmentsOf(values as RequestBody['attachments']).map(({ id, name }) => ({
          id,
          filename: name,
        }));
    }
    const answersOf = (slug: string) => answers[slug] ?? [];
    // Looks at the merged answers, old and new. A required field that is hidden by other answers
    // is not demanded.
    const missing = fields.find(
      ({ slug, required }) => required && !answersOf(slug).length && isFieldVisible(slug, definition, answersOf),
    );
    if (missing && changed.status !== RequestStatus.DRAFT) throw refusal(422, `"${missing.label}" needs an answer.`);
    // Files that the case already has are skipped, so saving the same list twice adds nothing.
    // Files are only added here, never taken away.
    const added = this.attachmentsOf(attachments).filter(({ id }) => !changed.attachments.some(file => file.id === id));
    Object.assign(changed, { answers, attachments: [...changed.attachments, ...added], updatedAt: new Date() });
  }

  comment(on: Case, content: string, { fromHr = false, attachments = [] as Attachment[], at = new Date() } = {}): void {
    const creator = fromHr ? HR : { name: `${this.user.firstName} ${this.user.lastName}`, external_id: this.user.eeid };
    // Comments are ordered by the time of the call and not by `at`, so back-dated ones must be
    // added oldest first. The case's `updatedAt` stays unchanged.
    on.comments.unshift({ id: randomUUID(), content, created_at: at.toISOString(), creator, attachments });
  }

  private seed(): void {
    const open = (form_id: string, status: RequestStatus, daysAgo: number, answers: Record<string, unknown>) => {
      const form_data = Object.entries(answers).map(([field_id, value]) => ({ field_id, values: [value] }));
      // `change` has just set `updatedAt` to now, so the past date has to be assigned afterwards.
      return Object.assign(this.open({ form_id, form_data }, status), {
        updatedAt: hoursAgo(24 * daysAgo),
      });
    };
    const attach = (name: string, type: string, text: string) => ({
      id: this.upload(name, type, Buffer.from(text)).id,
      name,
    });

    // Counts down because `open` puts each case in front: index 23 is 12 + 23 * 15 = 357 days old
    // and comes first, index 0 is 12 days old and comes last. Indexes 2, 1 and 0 are closed, the
    // other 21 archived.
    for (let index = 23; index >= 0; index--) {
      const [subject, daysAgo] = [OLD_QUESTIONS[index % OLD_QUESTIONS.length]!, 12 + index * 15];
      const status = index < 3 ? RequestStatus.CLOSED : RequestStatus.ARCHIVED;
      const old = open('question', status, daysAgo, {
        subject,
        question: `Could you help me with this: ${subject.toLowerCase()}?`,
      });
      this.comment(old, 'That is done. Let us know if you need anything else.', { fromHr: true, at: old.updatedAt });
    }
    open('question', RequestStatus.OPENED, 6, {
      subject: 'Employment letter',
      question: 'My bank asks for proof of employment.',
    });
    const pay_day = paidPeriods(addDays(today(), -60))
      .map(({ payDay }) => payDay)
      .sort()
      .at(0);
    // Opened with ordinary answers to get through the checks in `change`; the untidy ones are then
    // written straight into the case.
    const correction = open('pay-correction', RequestStatus.PENDING, 3, {
      pay_day,
      details: 'The safety training is not among my hours.',
    });
    // Untidy answers: an empty one, two that HR no longer offers, and two files.
    Object.assign(correction.answers, {
      hours: [''],
      cause: ['bonus'],
      parts: ['overtime', 'meal-allowance'],
      site: ['Canada', 'Canada/Ontario', 'Canada/Ontario/Ottawa'].map(id => ({ id, name: id.split('/').at(-1) })),
      province: ['Quebec'],
      receipts: ['taxi.txt', 'lunch.txt'].map(name => {
        const { id } = attach(name, 'text/plain', 'Paid in cash');
        return { id, filename: name };
      }),
      why_not: ['She is on leave.'],
    });
    correction.attachments = [
      attach('training.txt', 'text/plain', 'Safety training\nRoom 2, 14:00 to 16:00\nAttendance confirmed'),
      attach('calendar.ics', 'text/calendar', 'BEGIN:VCALENDAR'),
    ];
    this.comment(correction, 'Thank you. Was the training within your shift, or after it?', {
      fromHr: true,
      at: hoursAgo(30),
      attachments: [
        attach('training-hours.txt', 'text/plain', 'Training hours\nTraining after a shift is paid as extra hours.'),
      ],
    });
    const call = open('question', RequestStatus.PENDING, 2, {
      subject: 'Your call about parking',
      question: 'Parking',
    });
    // `open` can't create a case without a form, so it is removed afterwards. From then on,
    // `change` refuses this case with 409.
    delete call.form;
    this.comment(call, 'As promised on the phone: space 14 is yours from Monday. Which car will you park there?', {
      fromHr: true,
      at: hoursAgo(40),
    });
    // As a draft, it may leave required fields unanswered.
    open('site-move', RequestStatus.DRAFT, 1, { subject: 'Closer to home' });
  }
}
