/*
 * Records a spoken name with the microphone, plays it back and lets the user delete it. The
 * recorder component turns the audio into a data URL and shares it, along with whether it is
 * recording, through two-way bindings with the card, which offers both to its own parent in the
 * same way. An abort signal per recording ties the stop button, the time limit and the removal of
 * the component together.
 */
import { Component, inject, model, signal, type OnDestroy } from '@angular/core';
import { ZuvAccordion, ZuvAccordionPanel, ZuvBanner } from '@bindings/generated/elements';
import { LoggerService } from '@frame/contracts';
import { PlaSharedModule } from '@tovira/ui';

/**
 * In milliseconds, so ten seconds.
 */
const LONGEST_RECORDING = 10_000;
/** iPhones can play this format, as can all others. A browser that can't record it uses its own format. */
const COMMON_FORMAT = 'audio/mp4;codecs=mp4a.40.2';

/**
 * The cast holds because `readAsDataURL` gives a string; only other ways of reading give a buffer.
 */
const asDataUrl = (audio: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(audio);
  });

/** Records a few seconds with the microphone and plays them. */
@Component({
  selector: 'name-pronunciation-voice-recording-component',
  imports: [PlaSharedModule, ZuvBanner],
  template: `
    @if (failed()) {
      <zuv-banner type="important" inline>{{ 'mobile.people.namePronunciation.noMicrophone' | translate }}</zuv-banner>
    }
    <p role="status">
      {{
        (isRecording() ? 'mobile.people.namePronunciation.recording' : 'mobile.people.namePronunciation.recordHint')
          | translate
      }}
    </p>
    @if (recording() && !isRecording()) {
      <audio
        controls
        [src]="recording()"
        [attr.aria-label]="'mobile.people.namePronunciation.voiceRecording' | translate"></audio>
    }
    <zuv-button emphasis="mid" (zuvMenuTrigger)="isRecording() ? stop() : start()">
      <span>{{
        (isRecording() ? 'mobile.people.namePronunciation.stop' : 'mobile.people.namePronunciation.record') | translate
      }}</span>
    </zuv-button>
  `,
  styles: 'audio { width: 100%; }',
})
export class VoiceRecordingComponent implements OnDestroy {
  private readonly logger = inject(LoggerService);

  /** A data URL. */
  readonly recording = model<string | null>(null);
  readonly isRecording = model(false);

  protected readonly failed = signal(false);
  /**
   * An aborted controller stays aborted, so each recording gets a new one. This first one merely
   * lets `stop` run when nothing has been recorded.
   */
  private ended = new AbortController();

  protected async start(): Promise<void> {
    // The signal is kept in a local variable, so the check after the permission prompt concerns
    // this recording, whatever the field holds by then.
    const { signal: ended } = (this.ended = new AbortController());
    this.failed.set(false);
    // Set before the browser asks for permission, so the button already offers to stop. Stopping
    // during the prompt leaves an earlier recording untouched.
    this.isRecording.set(true);
    let microphone: MediaStream | undefined;
    try {
      microphone = await navigator.mediaDevices.getUserMedia({ audio: true });
      // The user may have left while they were asked for the microphone.
      if (!ended.aborted) this.recording.set(await this.record(microphone, ended));
    } catch (error) {
      // A refused microphone, a recorder that fails and an empty recording all end here and show
      // the same banner.
      this.logger.warn('VoiceRecordingComponent: nothing was recorded.', { error });
      this.failed.set(true);
    } finally {
      // Runs on success, failure and early departure alike; otherwise the microphone would stay
      // on. The variable is undefined if access was refused.
      microphone?.getTracks().forEach(track => track.stop());
      this.isRecording.set(false);
    }
  }

  /**
   * Aborting twice is harmless: the signal fires its event only once, so the recorder isn't
   * stopped a second time.
   */
  protected stop(): void {
    this.ended.abort();
  }

  ngOnDestroy(): void {
    this.stop();
  }

  private async record(microphone: MediaStream, ended: AbortSignal): Promise<string> {
    // An undefined type leaves the choice of format to the browser.
    const mimeType = MediaRecorder.isTypeSupported(COMMON_FORMAT) ? COMMON_FORMAT : undefined;
    const recorder = new MediaRecorder(microphone, { mimeType });
    // The timer has to be cleared once the recording ends. `stop` aborts the current controller,
    // so a leftover timer could cut off the next recording.
    const limit = setTimeout(() => this.stop(), LONGEST_RECORDING);
    ended.addEventListener('abort', () => recorder.stop());
    // Started without a time slice, the recorder delivers its data in one piece after it is
    // stopped, so the first event holds the whole recording. An empty piece counts as a failure.
    const audio = await new Promise<Blob>((resolve, reject) => {
      recorder.ondataavailable = ({ data }) =>
        data.size ? resolve(data) : reject(new Error('The recording is empty.'));
      recorder.onerror = reject;
      recorder.start();
    }).finally(() => clearTimeout(limit));
    return asDataUrl(audio);
  }
}

@Component({
  selector: 'pla-name-pronunciation-card',
  imports: [PlaSharedModule, VoiceRecordingComponent, ZuvAccordion, ZuvAccordionPanel],
  template: `
    <zuv-accordion headingStyle="small">
      <zuv-accordion-panel active>
        <span slot="header"
          ><zuv-icon name="microphone" /> {{ 'mobile.people.namePronunciation.voiceRecording' | translate }}</span
        >
        <name-pronunciation-voice-recording-component [(recording)]="recording" [(isRecording)]="isRecording" />
      </zuv-accordion-panel>
    </zuv-accordion>
    @if (recording()) {
      <zuv-button emphasis="low" (zuvMenuTrigger)="recording.set(null)">{{
        'mobile.people.namePronunciation.deleteRecording' | translate
      }}</zuv-button>
    }
  `,
  styles: `
    [slot='header'] {
      display: flex;
      align-items: center;
      gap: var(--zuv_ref_spacing_08);
    }
  `,
})
export class NamePronunciationCardComponent {
  /**
   * Null means that there is no recording. Deleting sets it to null here, and the two-way binding
   * clears the player as well.
   */
  readonly recording = model<string | null>(null);
  readonly isRecording = model(false);
}
