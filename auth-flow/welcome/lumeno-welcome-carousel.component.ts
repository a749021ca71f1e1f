import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  InjectionToken,
  Injector,
  afterNextRender,
  computed,
  effect,
  inject,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvButton, ZuvCarousel, ZuvSlide, ZuvTembraShell } from '@bindings/generated/elements';
import { LoggerService, SenderName, pageWindow, userLocaleCode$ } from '@frame/contracts';
import { joinUrl } from '@frame/http';
import { LanguageService, TranslatePipe } from '@frame/language';
import { tenantConfiguration } from '@session/tenant/tenant-configuration';
import { LumenoCommon } from '@shell/common';

/** Key of a global value in the shell, as plain text: whether the user has seen the welcome. */
const SEEN_KEY = 'firstTimeUser';
const SEEN = 'true';
/** Whether the user has seen it since the app started. A full phone doesn't store that they have. */
const isSeen = new InjectionToken('isSeen', { providedIn: 'root', factory: () => signal(false) });
const ILLUSTRATIONS = '/kzr-cdn/tembra/v0.3.0/brand/illustrations';

/** Presents the app over the whole page until the user has gone through the slides or skipped them, once per phone. */
@Component({
  selector: 'pla-lumeno-welcome-carousel',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [NgTemplateOutlet, TranslatePipe, ZuvButton, ZuvCarousel, ZuvSlide, ZuvTembraShell],
  templateUrl: './lumeno-welcome-carousel.component.html',
  styleUrl: './lumeno-welcome-carousel.component.css',
})
export class LumenoWelcomeCarouselComponent {
  private readonly page = inject(pageWindow);
  private readonly logger = inject(LoggerService);
  private readonly injector = inject(Injector);
  private readonly isSeen = inject(isSeen);
  private readonly host = inject(tenantConfiguration).illustrations;
  private readonly dialog = viewChild<ElementRef<HTMLDialogElement>>('dialog');
  private readonly welcomeCarousel = viewChild('welcomeCarousel', {
    read: ElementRef<HTMLZuvCarouselElement>,
  });

  protected readonly balanceImage = joinUrl(this.host, ILLUSTRATIONS, 'mobile-onboarding1-spot.svg');
  protected readonly payImage = joinUrl(this.host, ILLUSTRATIONS, 'mobile-onboarding2-spot.svg');
  protected readonly connectImage = joinUrl(this.host, ILLUSTRATIONS, 'mobile-onboarding3-spot.svg');

  private readonly languages = inject(LanguageService);
  private readonly locale = toSignal(inject(userLocaleCode$));
  /** The language of the carousel's labels. Undefined for English, which is built in. */
  protected readonly elementsLanguage = computed(() => {
    const language = this.languages.normalizeToSupportedLanguage(this.locale());
    return /^en\b/.test(language) ? null : language;
  });

  /** The user can use the page below. It should take the focus. */
  readonly ended = output();

  /** Undefined until the shell has answered. */
  protected readonly notFirstTimeUser = signal<boolean | undefined>(undefined);

  constructor() {
    void this.readSeen();
    effect(() => this.dialog()?.nativeElement.showModal());
  }

  protected focusFirstSlide(): void {
    this.dialog()?.nativeElement.querySelector('zuv-slide')?.focus();
  }

  protected nextSlide(): void {
    void this.welcomeCarousel()?.nativeElement.slideNext();
  }

  protected closeCarousel(): void {
    this.isSeen.set(true);
    this.notFirstTimeUser.set(true);
    afterNextRender(() => this.ended.emit(), { injector: this.injector });
    LumenoCommon.DATA.setGlobalData(this.page, SenderName.ZUV_AUTH_FLOW, { key: SEEN_KEY, value: SEEN }).catch(
      (error: unknown) => this.logger.warn('LumenoWelcomeCarouselComponent: the shell did not keep the end', { error }),
    );
  }

  private async readSeen(): Promise<void> {
    if (this.isSeen()) return this.notFirstTimeUser.set(true);
    try {
      await LumenoCommon.zuvReady(this.page);
      const { data } = await LumenoCommon.DATA.getGlobalData(this.page, SenderName.ZUV_AUTH_FLOW, { key: SEEN_KEY });
      this.notFirstTimeUser.set(data?.value === SEEN);
    } catch (error) {
      this.logger.warn('LumenoWelcomeCarouselComponent: the shell did not tell who is new', { error });
      this.notFirstTimeUser.set(false);
    }
  }
}
