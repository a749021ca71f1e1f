/*
 * Shows the user's stored spelling and recording in one form and saves both together. The form
 * appears once the profile and the stored record are there, while the dictionary arrives on its
 * own and only adds suggestions. The recording is a signal outside the form group, so a change in
 * the card has to mark the form as dirty. Saving goes through the service, puts the service's
 * answer into the store and then leaves the page.
 */
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { injectPage } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import { MYSELF, selectProfileById } from '@tovira/core/people';
import { FeatureFlagsService } from '@frame/feature-flags';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { catchError, from, map, of } from 'rxjs';
import { RecordChangesService } from '../records/record-changes.service';
import type { NamePronunciation } from '../records/records-api';
import { leaveWhenForbidden } from '../records/record-page';
import { NamePronunciationCardComponent } from './name-pronunciation-card.component';
import { pronunciationRecords } from '../people.slice';
import { NamePronunciationService, playableOf } from './name-pronunciation.service';
import { PhoneticNameEditorComponent, createPhoneticNameForm, phoneticNamesOf } from './phonetic-name-editor.component';
import type { Dictionary } from './phonetics';

/** Here users spell and record the pronunciation of their name. */
@Component({
  selector: 'pla-name-pronunciation-page',
  imports: [NamePronunciationCardComponent, PhoneticNameEditorComponent, PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'mobile.people.namePronunciation.root' | translate"
      [submitLabel]="'pellora.Save' | translate"
      defaultHref="/personal/myself"
      [hideSubmitButton]="!ready()"
      [disableSubmit]="isRecording()"
      [submission]="submission">
      @if (ready(); as ready) {
        <form [formGroup]="form" (ngSubmit)="save(ready.profile.id, ready.stored)">
          <pla-phonetic-name-editor
            [firstName]="ready.profile.preferredName || ready.profile.firstName"
            [lastName]="ready.profile.lastName"
            [existingPhoneticFirstName]="ready.stored.phoneticFirstName"
            [existingPhoneticLastName]="ready.stored.phoneticLastName"
            [parentFormGroup]="form"
            [dictionary]="dictionary()" />
          <pla-name-pronunciation-card
            [(recording)]="recording"
            [(isRecording)]="isRecording"
            (recordingChange)="form.markAsDirty()" />
        </form>
      } @else {
        <pla-infinite-list
          [loading]="stored.loading() || !stored.error()"
          [error]="stored.error()"
          (reload)="stored.reload()" />
      }
    </pla-form>
  `,
})
export class NamePronunciationPage {
  private readonly store = inject(Store);
  private readonly namePronunciationService = inject(NamePronunciationService);
  private readonly page = injectPage();

  private readonly profile = this.store.selectSignal(selectProfileById(MYSELF));
  protected readonly stored = injectAnswer(() => this.namePronunciationService.getNamePronunciation(MYSELF));
  /** The dictionary is large. Until it has loaded, and if it fails to, users can type their own spelling. */
  protected readonly dictionary = toSignal(
    from(import('cmu-pronouncing-dictionary')).pipe(
      map(({ dictionary }): Dictionary => dictionary),
      catchError(() => of<Dictionary>({})),
    ),
  );
  /**
   * Stays falsy until both are there. The editor depends on this, because it reads the names and
   * the stored spellings just once, when it is created.
   */
  protected readonly ready = computed(() => {
    const [profile, stored] = [this.profile(), this.stored.value()];
    return profile && stored && { profile, stored };
  });

  protected readonly form = createPhoneticNameForm();
  /**
   * Starts with the stored audio and then takes what the card writes. A new stored answer, for
   * example after a reload, sets it back. It is null if the stored recording is not embedded
   * audio.
   */
  protected readonly recording = linkedSignal(() => playableOf(this.stored.value()?.recording));
  protected readonly isRecording = signal(false);
  protected readonly submission = new FormSubmission(inject(RecordChangesService).failureTextOf);

  constructor() {
    leaveWhenForbidden(toSignal(inject(FeatureFlagsService).isOn('CORE_MYSELF_NAME_PRONUNCIATION_PHONETICS_EDIT')));
  }

  protected async save(eeid: string, stored: NamePronunciation): Promise<void> {
    // A disabled custom entry is not validated, so an unfinished one doesn't block saving once a
    // suggestion is chosen instead.
    if (this.form.invalid) return;
    // A stored recording that can't be played here stays until the user records another one.
    const recording = this.recording() ?? (playableOf(stored.recording) ? null : stored.recording);
    // If the stored recording is embedded audio and the user deletes it, null is sent. If it is a
    // URL, the signal is null too, but the URL is sent back unchanged.
    const names = { ...phoneticNamesOf(this.form), recording };
    const save = async () => {
      // The request is addressed with MYSELF, whereas the store action carries the profile's own
      // id. The store takes the value that the service returns, not the names as entered.
      const value = await this.namePronunciationService.save(MYSELF, names, stored);
      this.store.dispatch(pronunciationRecords.success({ eeid, value }));
    };
    const saved = { translationKey: 'mobile.people.changeSaved' };
    // The store is updated within the run, so it holds the new value before the page is left.
    if (await this.submission.run(save, { saved })) this.page.leave('/personal/myself');
  }
}
