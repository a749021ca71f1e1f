import { Component, Element, Event, type EventEmitter, Host, Listen, Method, Prop, Watch, h } from '@stencil/core';
import Swiper from 'swiper';
import { Autoplay, Navigation, Pagination, Scrollbar, Zoom } from 'swiper/modules';
import type { SwiperOptions } from 'swiper/types';
import {
  SLIDER_NEXT_CLASS,
  SLIDER_PREVIOUS_CLASS,
  makeUniqueId,
  prefersReducedMotion,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../utils';
import { getBullets, handleBulletKey, holdFocusAtActiveBullet, renderBullet } from './bullets';

/** Delay in ms, so that screen readers announce the pressed button first and then the new slide. */
const ANNOUNCEMENT_DELAY = 1000;

/** The texts that `options.a11y` may replace. */
type NavigationText = 'prevSlideMessage' | 'nextSlideMessage' | 'firstSlideMessage' | 'lastSlideMessage';

/** Shows `zuv-slide` children one after another, moved by swiping, by buttons, by bullets or by its methods. */
@Component({ tag: 'zuv-carousel', styleUrl: 'zuv-carousel.scss' })
export class ZuvCarousel {
  private readonly containerId = makeUniqueId('zuv-carousel');
  private readonly previousButtonId = makeUniqueId('zuv-carousel-previous');
  private readonly nextButtonId = makeUniqueId('zuv-carousel-next');
  private swiper?: Swiper;
  /** Calls that are waiting for the engine to load. */
  private waiting: ((swiper: Swiper) => void)[] = [];
  private hasLoaded = false;
  private needsNewEngine = false;
  /** The slide to continue from after the carousel was moved within the page. */
  private lastIndex?: number;
  private announcementTimer?: ReturnType<typeof setTimeout>;
  private readonly labelledSlides = new WeakSet<Element>();

  private container!: HTMLElement;
  private pagerRow?: HTMLElement;
  private scrollbarTrack?: HTMLElement;
  private previousButton?: HTMLZuvButtonElement;
  private nextButton?: HTMLZuvButtonElement;
  private notification!: HTMLElement;
  private tooltips!: HTMLElement;

  @Element() private host!: HTMLElement;

  /** Settings for the slider engine (Swiper). `a11y` may hold texts for the buttons and for the first and last slide. */
  @Prop() options?: SwiperOptions;
  /** The first slide follows the last. */
  @Prop() loop?: boolean;
  /** Room under the slides for the bullets or the bottom row. */
  @Prop() hasBottomPadding?: boolean;
  /** A bullet for each slide. */
  @Prop() pager?: boolean;
  /** Only the bullets around the active one, for many slides. */
  @Prop() dynamicPager?: boolean;
  /** "2 / 5" in place of the bullets. */
  @Prop() fractionalPager?: boolean;
  @Prop() scrollbar?: boolean;
  /** Buttons to the previous and the next slide. */
  @Prop() navButtons?: boolean;
  /** The buttons are in a row under the slides. */
  @Prop() alignNavBottom?: boolean;
  /** The carousel is on a dark surface. */
  @Prop() isDark?: boolean;
  @Prop() darkPager?: boolean;
  @Prop() darkNavButtons?: boolean;
  /** The buttons over the slides keep a distance from the sides. */
  @Prop() navButtonMargin?: boolean;
  /** Accessible name of the row of bullets. */
  @Prop() paginationAriaLabel?: string;
  /** Read out after a change of slide; "{{index}}" in it becomes the slide's number. */
  @Prop() pageChangeAriaText?: string;

  /** The slides can be moved. */
  @Event() zuvSlidesDidLoad!: EventEmitter<void>;
  @Event() zuvSlideTap!: EventEmitter<void>;
  @Event() zuvSlideDoubleTap!: EventEmitter<void>;
  @Event() zuvSlideWillChange!: EventEmitter<void>;
  @Event() zuvSlideDidChange!: EventEmitter<void>;
  @Event() zuvSlideNextStart!: EventEmitter<void>;
  @Event() zuvSlideNextEnd!: EventEmitter<void>;
  @Event() zuvSlidePrevStart!: EventEmitter<void>;
  @Event() zuvSlidePrevEnd!: EventEmitter<void>;
  /** Also sent when the slides swing back and the active one stays the same. */
  @Event() zuvSlideTransitionStart!: EventEmitter<void>;
  @Event() zuvSlideTransitionEnd!: EventEmitter<void>;
  @Event() zuvSlideDrag!: EventEmitter<void>;
  @Event() zuvSlideReachStart!: EventEmitter<void>;
  @Event() zuvSlideReachEnd!: EventEmitter<void>;
  @Event() zuvSlideTouchStart!: EventEmitter<void>;
  @Event() zuvSlideTouchEnd!: EventEmitter<void>;

  connectedCallback() {
    if (this.hasLoaded) this.startEngine();
  }

  componentDidLoad() {
    this.hasLoaded = true;
    this.startEngine();
    trackComponentUsage(this.host);
  }

  componentDidUpdate() {
    if (!this.needsNewEngine) return;
    this.stopEngine();
    this.startEngine();
  }

  disconnectedCallback() {
    this.stopEngine();
  }

  @Watch('options')
  @Watch('loop')
  @Watch('pager')
  @Watch('dynamicPager')
  @Watch('fractionalPager')
  @Watch('scrollbar')
  @Watch('navButtons')
  @Watch('alignNavBottom')
  protected requestNewEngine() {
    this.needsNewEngine = this.hasLoaded;
  }

  /** Measures the slides again; call it after slides were added, removed or resized. */
  @Method()
  async update(): Promise<void> {
    (await this.getSwiper()).update();
  }

  /** Fits the height to the active slide, over `speed` milliseconds. */
  @Method()
  async updateAutoHeight(speed?: number): Promise<void> {
    (await this.getSwiper()).updateAutoHeight(speed);
  }

  /** Moves to the slide with that index, from 0. */
  @Method()
  async slideTo(index: number, speed?: number): Promise<void> {
    const swiper = await this.getSwiper();
    if (swiper.params.loop) swiper.slideToLoop(index, speed);
    else swiper.slideTo(index, speed);
  }

  @Method()
  async slideNext(speed?: number): Promise<void> {
    (await this.getSwiper()).slideNext(speed);
  }

  @Method()
  async slidePrev(speed?: number): Promise<void> {
    (await this.getSwiper()).slidePrev(speed);
  }

  @Method()
  async getActiveIndex(): Promise<number> {
    return (await this.getSwiper()).realIndex;
  }

  /** The index of the slide that was active before. */
  @Method()
  async getPreviousIndex(): Promise<number> {
    const { params, previousIndex, previousRealIndex } = (await this.getSwiper()) as Swiper & {
      previousRealIndex?: number;
    };
    return (params.loop ? previousRealIndex : previousIndex) ?? 0;
  }

  /** The number of slides. */
  @Method()
  async length(): Promise<number> {
    return (await this.getSwiper()).slides.length;
  }

  @Method()
  async isEnd(): Promise<boolean> {
    const { params, realIndex, slides, isEnd } = await this.getSwiper();
    return params.loop ? realIndex === slides.length - 1 : isEnd;
  }

  @Method()
  async isBeginning(): Promise<boolean> {
    const { params, realIndex, isBeginning } = await this.getSwiper();
    return params.loop ? realIndex === 0 : isBeginning;
  }

  @Method()
  async startAutoplay(): Promise<void> {
    (await this.getSwiper()).autoplay.start();
  }

  @Method()
  async stopAutoplay(): Promise<void> {
    (await this.getSwiper()).autoplay.stop();
  }

  /** Forbids moves forward, or allows them again. */
  @Method()
  async lockSwipeToNext(lock: boolean): Promise<void> {
    (await this.getSwiper()).allowSlideNext = !lock;
  }

  /** Forbids moves back, or allows them again. */
  @Method()
  async lockSwipeToPrev(lock: boolean): Promise<void> {
    (await this.getSwiper()).allowSlidePrev = !lock;
  }

  @Method()
  async lockSwipes(lock: boolean): Promise<void> {
    const swiper = await this.getSwiper();
    swiper.allowSlideNext = swiper.allowSlidePrev = swiper.allowTouchMove = !lock;
  }

  /** The slider engine, for what the carousel does not offer itself. */
  @Method()
  async getSwiper(): Promise<Swiper> {
    return this.swiper ?? new Promise(resolve => this.waiting.push(resolve));
  }

  /** Slides must not move away while the user works with their content. */
  @Listen('focusin')
  protected pauseAutoplay() {
    if (this.swiper?.autoplay.running) this.swiper.autoplay.pause();
  }

  @Listen('focusout')
  protected resumeAutoplay() {
    if (this.swiper?.autoplay.running) this.swiper.autoplay.resume();
  }

  private startEngine() {
    if (this.swiper || !this.host.isConnected) return;
    this.needsNewEngine = false;
    const swiper = new Swiper(this.container, this.settings);
    this.swiper = swiper;
    // The engine would look among the children of the slide's `parentNode`. For a slotted element that is the carousel,
    // whose children keep the page's order, while looping changes the order on the track.
    swiper.getSlideIndex = slide => swiper.slides.findIndex(other => other === slide);
    this.relayEvents(swiper);
    swiper.on('progress', this.settleSlides);
    swiper.on('slidesLengthChange', this.labelSlides);
    swiper.on('slideChange', this.followChange);
    swiper.on('paginationUpdate', this.settleBullets);
    // The width of a dynamic row comes from its bullets, which have none before the carousel is shown.
    swiper.on('resize', () => swiper.pagination.update());
    this.labelSlides();
    this.settleSlides();
    this.settleBullets();
    for (const resolve of this.waiting.splice(0)) resolve(swiper);
    this.zuvSlidesDidLoad.emit();
  }

  private stopEngine() {
    clearTimeout(this.announcementTimer);
    this.lastIndex = this.swiper?.realIndex;
    // The engine's own clean-up would also remove the page's styles from the slides.
    this.swiper?.destroy(true, false);
    this.swiper = undefined;
  }

  private get settings(): SwiperOptions {
    const { options, pagerRow, scrollbarTrack, previousButton, nextButton } = this;
    return {
      ...options,
      ...(prefersReducedMotion() && { speed: 0, autoplay: false }),
      modules: [Autoplay, Navigation, Pagination, Scrollbar, Zoom, ...(options?.modules ?? [])],
      initialSlide: this.lastIndex ?? options?.initialSlide,
      loop: this.loop ?? options?.loop,
      watchSlidesProgress: true,
      navigation: !!nextButton && {
        ...asRecord(options?.navigation),
        addIcons: false,
        prevEl: previousButton,
        nextEl: nextButton,
      },
      pagination: !!pagerRow && {
        clickable: true,
        renderBullet,
        ...asRecord(options?.pagination),
        el: pagerRow,
        type: this.fractionalPager ? 'fraction' : 'bullets',
        dynamicBullets: !!this.dynamicPager,
      },
      scrollbar: !!scrollbarTrack && { draggable: true, ...asRecord(options?.scrollbar), el: scrollbarTrack },
    };
  }

  private relayEvents(swiper: Swiper) {
    swiper.on('tap', () => this.zuvSlideTap.emit());
    swiper.on('doubleTap', () => this.zuvSlideDoubleTap.emit());
    swiper.on('transitionStart', () => this.zuvSlideTransitionStart.emit());
    swiper.on('transitionEnd', () => this.zuvSlideTransitionEnd.emit());
    this.relayChanges(swiper);
    swiper.on('sliderMove', () => this.zuvSlideDrag.emit());
    swiper.on('reachBeginning', () => this.zuvSlideReachStart.emit());
    swiper.on('reachEnd', () => this.zuvSlideReachEnd.emit());
    swiper.on('touchStart', () => this.zuvSlideTouchStart.emit());
    swiper.on('touchEnd', () => this.zuvSlideTouchEnd.emit());
  }

  /**
   * Reports what has changed since the slides last stood still. For the engine a slide is the active one as soon as half
   * of it has been dragged into view: at the end of the drag it knows of no change.
   */
  private relayChanges(swiper: Swiper) {
    let resting = swiper.realIndex;
    let end: EventEmitter<void> | undefined;
    const begin = (isForward: boolean) => {
      if (swiper.realIndex === resting) return;
      end = isForward ? this.zuvSlideNextEnd : this.zuvSlidePrevEnd;
      this.zuvSlideWillChange.emit();
      (isForward ? this.zuvSlideNextStart : this.zuvSlidePrevStart).emit();
    };
    swiper.on('slideNextTransitionStart', () => begin(true));
    swiper.on('slidePrevTransitionStart', () => begin(false));
    swiper.on('slideResetTransitionStart', () => begin(swiper.touches.diff < 0 !== swiper.rtl));
    swiper.on('transitionEnd', () => {
      resting = swiper.realIndex;
      if (!end) return;
      this.zuvSlideDidChange.emit();
      end.emit();
      end = undefined;
    });
  }

  /** Lets keys and screen readers reach only the visible slides, and moves the focus along with them. */
  private settleSlides = () => {
    const { slides, visibleSlides } = this.swiper!;
    // A carousel that is not shown yet has no slide in view.
    if (!visibleSlides?.length) return;
    const hidden = slides.filter(slide => !visibleSlides.includes(slide));
    const losesFocus = hidden.some(slide => slide.matches(':focus-within'));
    for (const slide of visibleSlides) slide.inert = false;
    if (losesFocus) visibleSlides[0]!.focus({ preventScroll: true });
    for (const slide of hidden) slide.inert = true;
  };

  /** Names the slides that the page has not named. */
  private labelSlides = () => {
    const { slides } = this.swiper!;
    slides.forEach((slide, place) => {
      slide.tabIndex = -1;
      if (!slide.hasAttribute('role')) slide.setAttribute('role', 'group');
      if (slide.matches('[aria-label], [aria-labelledby]') && !this.labelledSlides.has(slide)) return;
      this.labelledSlides.add(slide);
      // With `loop` the engine changes the order of the elements.
      const index = Number(slide.dataset['swiperSlideIndex'] ?? place);
      slide.setAttribute('aria-label', `${index + 1} / ${slides.length}`);
    });
  };

  private followChange = () => {
    this.passButtonFocusOn();
    const { autoplay, params, realIndex, isBeginning, isEnd } = this.swiper!;
    if (autoplay.running && !autoplay.paused) return;
    clearTimeout(this.announcementTimer);
    const edge = !params.loop && (isBeginning ? 'firstSlideMessage' : isEnd ? 'lastSlideMessage' : undefined);
    this.notification.textContent = edge ? this.getText(edge) : '';
    const text = this.getPageChangeText(realIndex + 1);
    this.announcementTimer = setTimeout(() => (this.notification.textContent = text), ANNOUNCEMENT_DELAY);
  };

  /** Moves the focus to the other button when the focused one disappears at the first or last slide. */
  private passButtonFocusOn() {
    const { previousButton, nextButton } = this;
    const isLosingFocus = (button?: HTMLElement) => button?.matches('.swiper-button-disabled:focus-within');
    if (isLosingFocus(previousButton)) void nextButton?.setFocus();
    if (isLosingFocus(nextButton)) void previousButton?.setFocus();
  }

  /** Runs each time the engine has drawn the bullets or changed the active one. */
  private settleBullets = () => {
    const row = this.pagerRow;
    if (!row || !this.hasBullets) {
      this.tooltips.replaceChildren();
      return;
    }
    const bullets = getBullets(row);
    row.setAttribute('aria-label', this.paginationAriaLabel || this.getPaginationLabel(bullets.length));
    holdFocusAtActiveBullet(row);
    if (bullets.every(bullet => bullet.id)) return;
    const tooltips = bullets.map((bullet, index) => {
      const label = this.getBulletLabel(index + 1);
      bullet.id = makeUniqueId('zuv-carousel-bullet');
      bullet.setAttribute('aria-label', label);
      return Object.assign(document.createElement('zuv-tooltip'), {
        text: label,
        selector: `#${bullet.id}`,
        inModal: true,
      });
    });
    this.tooltips.replaceChildren(...tooltips);
  };

  private get hasBullets() {
    return !this.fractionalPager && !!(this.pager || this.dynamicPager);
  }

  private getText(name: NavigationText): string {
    const own = asRecord(this.options?.a11y)?.[name];
    if (own) return own;
    const translate = tembraConfig.get('_t');
    switch (name) {
      case 'prevSlideMessage':
        return translateComponentText(translate, 'CAROUSEL.PREV_SLIDE_MESSAGE.message', 'Previous slide');
      case 'nextSlideMessage':
        return translateComponentText(translate, 'CAROUSEL.NEXT_SLIDE_MESSAGE.message', 'Next slide');
      case 'firstSlideMessage':
        return translateComponentText(translate, 'CAROUSEL.FIRST_SLIDE_MESSAGE.message', 'This is the first slide');
      case 'lastSlideMessage':
        return translateComponentText(translate, 'CAROUSEL.LAST_SLIDE_MESSAGE.message', 'This is the last slide');
    }
  }

  private getPaginationLabel(count: number): string {
    const english = count === 1 ? '1 slide' : `${count} slides`;
    return translateComponentText(tembraConfig.get('_t'), 'CAROUSEL.PAGINATION_LABEL.message', english, { count });
  }

  private getBulletLabel(index: number): string {
    const key = 'CAROUSEL.PAGINATION_BULLET_MESSAGE.message';
    return translateComponentText(tembraConfig.get('_t'), key, `Go to slide ${index}`, { index });
  }

  private getPageChangeText(index: number): string {
    if (this.pageChangeAriaText) return this.pageChangeAriaText.replaceAll('{{index}}', String(index));
    return translateComponentText(tembraConfig.get('_t'), 'CAROUSEL.PAGE_CHANGE.message', `Slide ${index}`, { index });
  }

  private renderPreviousButton(canBeDark: boolean) {
    return (
      <zuv-button
        key="previous"
        id={this.previousButtonId}
        class={{ [SLIDER_PREVIOUS_CLASS]: true, 'zuv-carousel-button': !this.alignNavBottom }}
        iconOnly
        manualColor
        parentIcon="paginate-left"
        isDark={canBeDark && !!(this.isDark || this.darkNavButtons)}
        aria-label={this.getText('prevSlideMessage')}
        ref={button => (this.previousButton = button)}></zuv-button>
    );
  }

  private renderNextButton(canBeDark: boolean) {
    return (
      <zuv-button
        key="next"
        id={this.nextButtonId}
        class={{ [SLIDER_NEXT_CLASS]: true, 'zuv-carousel-button': !this.alignNavBottom }}
        iconOnly
        manualColor
        parentIcon="paginate-right"
        isDark={canBeDark && !!(this.isDark || this.darkNavButtons)}
        aria-label={this.getText('nextSlideMessage')}
        ref={button => (this.nextButton = button)}></zuv-button>
    );
  }

  private renderPager() {
    const { fractionalPager, dynamicPager, pager, hasBullets } = this;
    if (!fractionalPager && !dynamicPager && !pager) return null;
    return (
      <div
        // The engine leaves classes and styles on the row, so each kind of pagination needs a new one.
        key={fractionalPager ? 'fraction' : dynamicPager ? 'dynamic' : 'bullets'}
        class={{ 'swiper-pagination': true, 'swiper-pagination-dark': !!this.darkPager }}
        role={hasBullets ? 'group' : undefined}
        onKeyDown={event => hasBullets && handleBulletKey(event, !!dynamicPager)}
        ref={row => (this.pagerRow = row)}></div>
    );
  }

  render() {
    const { navButtons, alignNavBottom, hasBottomPadding } = this;
    const hasBottomButtons = !!(navButtons && alignNavBottom);
    const hasBottomRow = hasBottomButtons || !!hasBottomPadding;
    return (
      <Host
        class={{
          'swiper-bottom-padding': hasBottomRow,
          'no-button-margins': !this.navButtonMargin,
          'swiper-buttons-align-bottom': hasBottomButtons,
          'swiper-dark-mode': !!this.isDark,
        }}>
        <div class="carousel-content">
          <div class="carousel-slides">
            <div class="swiper" data-id={this.containerId} ref={container => (this.container = container!)}>
              <div class="swiper-wrapper">
                <slot></slot>
              </div>
            </div>
            {navButtons &&
              !alignNavBottom && [
                // The buttons are on white circles, on dark surfaces too.
                this.renderPreviousButton(false),
                <div key="previous-background" class="left-nav-button-background"></div>,
                this.renderNextButton(false),
                <div key="next-background" class="right-nav-button-background"></div>,
              ]}
          </div>
          {this.scrollbar && <div class="swiper-scrollbar" ref={track => (this.scrollbarTrack = track)}></div>}
          {!hasBottomRow && this.renderPager()}
        </div>
        {hasBottomRow && (
          <div class="bottom-carousel-container">
            {hasBottomButtons && this.renderPreviousButton(true)}
            {this.renderPager()}
            {hasBottomButtons && this.renderNextButton(true)}
          </div>
        )}
        <span
          class="swiper-notification"
          aria-live="polite"
          aria-atomic="true"
          ref={region => (this.notification = region!)}></span>
        <div class="carousel-tooltips" ref={tooltips => (this.tooltips = tooltips!)}></div>
      </Host>
    );
  }
}

/** The engine's sub-records may also be plain flags. */
function asRecord<T extends object>(setting: T | boolean | undefined): T | undefined {
  return typeof setting === 'object' ? setting : undefined;
}
