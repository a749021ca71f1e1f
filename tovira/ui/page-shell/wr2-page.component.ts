import { Location } from '@angular/common';
import {
  Component,
  DestroyRef,
  ElementRef,
  EventEmitter,
  Output,
  afterNextRender,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
  type OnInit,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ZuvButton, ZuvIcon, ZuvNavHeader } from '@bindings/generated/elements';
import { LoggerService, appSenderName, pageWindow, runningInLumeno } from '@frame/contracts';
import { TranslatePipe, TranslationService } from '@frame/language';
import { NavController } from '@ionic/angular/nav-controller';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { LumenoCommon } from '@shell/common';
import { NEVER, combineLatest, filter, fromEvent, merge, switchMap, timer } from 'rxjs';
import { ActionButtonsComponent } from '../app-bar/action-buttons.component';
import type { AppBarActions } from '../app-bar/app-bar-action';
import { Wr2IframeService, Wr2RenderStyleService } from './embedding';

export enum Wr2BackMode {
  PageStack = 'PageStack',
  BrowserHistory = 'BrowserHistory',
  ExplicitParent = 'ExplicitParent',
  ManualCallback = 'ManualCallback',
  LumenoStack = 'LumenoStack',
}

const FIRST_TITLE_REPORT = 100;

/** A complete page with a header and scrolling content. It can also be embedded in another web application. */
@Component({
  selector: 'wr2-page',
  imports: [ActionButtonsComponent, IonContent, IonHeader, TranslatePipe, ZuvButton, ZuvIcon, ZuvNavHeader],
  templateUrl: './wr2-page.component.html',
  styleUrl: './wr2-page.component.css',
  host: {
    '[class.is-embedded]': 'isEmbedded()',
    '[attr.data-surface]': 'surfaceStyle()',
    // Read when the user presses the phone's back key: the shell counts a hub and the pages below it as one page.
    '[attr.data-has-parent]': 'hasParent() || null',
  },
})
export class Wr2PageComponent implements OnInit {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly outlet = inject(IonRouterOutlet, { optional: true });
  private readonly location = inject(Location);
  private readonly navController = inject(NavController);
  private readonly logger = inject(LoggerService);
  private readonly translation = inject(TranslationService);
  private readonly wr2RenderStyle = inject(Wr2RenderStyleService);
  private readonly page = inject(pageWindow);
  private readonly sender = inject(appSenderName);
  private readonly runningInLumeno = inject(runningInLumeno);

  /** A text or a translation key. */
  readonly pageTitle = input<string | null>();
  readonly pageActions = input<AppBarActions>();
  readonly contentPadding = input(false, { transform: booleanAttribute });
  /** The page is the content of a modal. Without this, the page notices it only after its first rendering. */
  readonly isOverlay = input(false, { transform: booleanAttribute });
  readonly showMenuButton = input(true, { transform: booleanAttribute });
  /** If true, the back button only emits `backButtonClicked`. */
  readonly overrideBackButton = input(false, { transform: booleanAttribute });
  /** Where the back button goes, whatever the previous page was. */
  readonly parentRoute = input<string | string[] | null>();
  /** Space above the content with `slot="toolbar"`. */
  readonly toolbarTopPaddingSize = input<'none' | 's' | 'm' | 'l'>('m');
  readonly surfaceStyle = input<'light' | 'light-darker'>('light');
  @Output() readonly backButtonClicked = new EventEmitter<void>();

  private readonly hasPageBelow = signal(false);
  protected readonly modal = signal<HTMLIonModalElement | null>(null);
  protected readonly isInModal = computed(() => this.isOverlay() || !!this.modal());
  protected readonly isEmbedded = toSignal(this.wr2RenderStyle.isEmbedded$);
  protected readonly delegatedAppBar = toSignal(this.wr2RenderStyle.delegatedAppBar$);
  protected readonly title = computed(() => {
    const title = this.pageTitle();
    // A text that isn't a translation key is returned unchanged.
    return title ? this.translation.instant(title) : '';
  });

  readonly backMode = computed(() => {
    if (this.overrideBackButton()) return Wr2BackMode.ManualCallback;
    if (this.parentRoute()) return Wr2BackMode.ExplicitParent;
    if (this.hasPageBelow()) return Wr2BackMode.PageStack;
    return this.runningInLumeno ? Wr2BackMode.LumenoStack : Wr2BackMode.BrowserHistory;
  });
  protected readonly hasParent = computed(() =>
    [Wr2BackMode.ExplicitParent, Wr2BackMode.ManualCallback].includes(this.backMode()),
  );
  protected readonly showBackButton = computed(
    () => !this.isInModal() && (this.backMode() !== Wr2BackMode.BrowserHistory || this.page.history.length > 1),
  );
  /** The menu button opens the shell's drawer. It is shown only on pages that the shell has opened. */
  protected readonly hasMenuButton = computed(
    () => this.showMenuButton() && !this.isInModal() && this.backMode() === Wr2BackMode.LumenoStack,
  );

  constructor() {
    const wr2Iframe = inject(Wr2IframeService);
    const destroyRef = inject(DestroyRef);
    const title$ = combineLatest([this.wr2RenderStyle.delegatedAppBar$, toObservable(this.title)]);
    afterNextRender(() => {
      this.modal.set(this.host.closest('ion-modal'));
      // Ionic calls `ionViewDidEnter` only on the routed page, but also dispatches it as a DOM event.
      const routedPage = this.host.closest('.ion-page');
      merge(timer(FIRST_TITLE_REPORT), routedPage ? fromEvent(routedPage, 'ionViewDidEnter') : NEVER)
        .pipe(
          switchMap(() => title$),
          filter(([isDelegated, title]) => isDelegated && !!title),
          takeUntilDestroyed(destroyRef),
        )
        .subscribe(([, title]) => wr2Iframe.updateParentNavTitle(title));
    });
  }

  ngOnInit(): void {
    this.hasPageBelow.set(!!this.outlet?.canGoBack());
  }

  onNavHeaderBack(): void {
    switch (this.backMode()) {
      case Wr2BackMode.PageStack:
        return this.navController.back();
      case Wr2BackMode.BrowserHistory:
        return this.location.back();
      case Wr2BackMode.ExplicitParent:
        return void this.navController.navigateBack(this.parentRoute()!, { replaceUrl: true });
      case Wr2BackMode.LumenoStack:
        return void LumenoCommon.NAV.back(this.page, this.sender);
      case Wr2BackMode.ManualCallback:
        if (!this.backButtonClicked.observed) {
          this.logger.error(
            'wr2-page.component: Back button is in override mode, but there is no handler for the back button clicked emitter.',
          );
        }
        return this.backButtonClicked.emit();
    }
  }

  protected openMenu(): void {
    void LumenoCommon.UI.toggleNav(this.page, this.sender);
  }
}
