import { Injectable } from '@angular/core';
import type { TranslationParams } from '@frame/contracts';
import { BehaviorSubject, Subject } from 'rxjs';

export interface BannerData {
  /** "error", "warning", "info" or "success". */
  mode: string;
  /** Translated texts. */
  messages?: readonly (string | { text?: string; message?: string })[];
  messageTranslations?: readonly { id: string; parameters?: TranslationParams }[];
  /** `label` is a translation key. */
  actions?: readonly { label?: string; action: () => unknown }[];
  showFixIt?: boolean;
  /** Defaults to true. */
  scrollIntoView?: boolean;
}

export interface Banner {
  data: BannerData | null | undefined;
  dismiss(): void;
  dismissImmediately(): void;
}

/** Shows messages in the `pla-banner` of the page or form that opened last. */
@Injectable({ providedIn: 'root' })
export class BannerService {
  private banner?: Banner;
  private readonly bannerData = new BehaviorSubject<BannerData | null>(null);
  private readonly fixIt = new Subject<void>();

  /** What the banner shows. @public */
  readonly bannerData$ = this.bannerData.asObservable();
  /** Emits when the user presses "Fix it". @public */
  readonly fixItEmitted = this.fixIt.asObservable();

  register(banner: Banner): void {
    this.banner = banner;
  }

  show(data: BannerData): void {
    if (this.banner) this.banner.data = data;
  }

  dismiss(): void {
    this.banner?.dismiss();
    this.bannerData.next(null);
  }

  dismissImmediately(): void {
    this.banner?.dismissImmediately();
  }

  fixItEmittedClicked(): void {
    this.fixIt.next();
  }

  /** Emits the data of a banner, or null, to whoever listens to `bannerData$`. @public */
  setBannerData(data: BannerData | null): void {
    this.bannerData.next(data);
  }
}
