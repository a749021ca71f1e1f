import {
  Component,
  ElementRef,
  booleanAttribute,
  computed,
  contentChildren,
  forwardRef,
  inject,
  input,
  model,
  viewChildren,
  type Signal,
} from '@angular/core';

const SWIPE_DISTANCE = 60;
/** Elements that handle horizontal swipes themselves. */
const OWN_SWIPES = '[role="tablist"], zuv-carousel, ion-item-sliding, ion-range, input, textarea, [data-no-swipe]';
let tabsCount = 0;

/** A tab and, as its content, its panel. Panels stay in the DOM while another tab is selected. */
@Component({
  selector: 'pla-tab',
  template: '<ng-content />',
  host: {
    role: 'tabpanel',
    '[id]': 'panelId()',
    '[attr.aria-labelledby]': 'tabId()',
    '[attr.aria-hidden]': '!isSelected()',
    '[style.display]': 'isSelected() ? null : "none"',
  },
  styles: `
    :host {
      position: relative;
      display: flow-root;
      flex: 1;
      min-height: 0;
    }
  `,
})
export class TabComponent {
  private readonly group: TabsComponent = inject(forwardRef(() => TabsComponent));
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Translated text. */
  readonly label = input<string | null>();
  /** Suffix for the ids of the tab and its panel. Defaults to the tab's index. */
  readonly key = input<string | number>();
  /** Automation id of the tab. */
  readonly daKey = input<string>();
  /** Automation id of its label. */
  readonly labelDaKey = input<string>();

  private readonly index = computed(() => this.group.tabs().indexOf(this));
  readonly isSelected = computed(() => this.index() === this.group.selectedIndex());
  readonly tabId = computed(() => `${this.group.idPrefix()}-tab${this.key() ?? this.index()}`);
  readonly panelId = computed(() => `${this.group.idPrefix()}-panel${this.key() ?? this.index()}`);
}

/** Tabs with their panels below. Users switch by tapping a tab, with the arrow keys, or by swiping across the panel. */
@Component({
  selector: 'pla-tabs',
  host: {
    '[class.fill]': 'fill()',
    '(touchstart)': 'beginSwipe($event)',
    '(touchend)': 'endSwipe($event)',
  },
  template: `
    <div role="tablist" [attr.aria-label]="label()">
      @for (tab of tabs(); track tab) {
        <button
          #button
          type="button"
          role="tab"
          [id]="tab.tabId()"
          [tabindex]="tab.isSelected() ? 0 : -1"
          [attr.aria-selected]="tab.isSelected()"
          [attr.aria-controls]="tab.panelId()"
          [attr.data-automation]="tab.daKey()"
          (click)="select($index)"
          (keydown)="moveByKey($event)">
          <span [attr.data-automation]="tab.labelDaKey()">{{ tab.label() }}</span>
        </button>
      }
    </div>
    <ng-content />
  `,
  styleUrl: './tabs.component.css',
})
export class TabsComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly buttons = viewChildren<ElementRef<HTMLElement>>('button');
  private swipeStart?: { x: number; y: number };

  readonly selectedIndex = model(0);
  /** "inbox" gives the ids "inbox-tab0" and "inbox-panel0". */
  readonly idPrefix = input(`pla-tabs-${tabsCount++}`);
  /** The accessible name of the row of tabs. */
  readonly label = input<string | null>();
  /** Set this to use the tabs instead of the page's `ion-content`. Each panel then contains its own `ion-content`. */
  readonly fill = input(false, { transform: booleanAttribute });
  readonly tabs: Signal<readonly TabComponent[]> = contentChildren(TabComponent);

  select(index: number): void {
    const tab = this.tabs()[index];
    const side = Math.sign(index - this.selectedIndex()) * this.forward();
    if (!tab || !side) return;
    this.selectedIndex.set(index);
    this.buttons()[index].nativeElement.scrollIntoView?.({ block: 'nearest', inline: 'nearest' });
    if (!tab.element.animate || matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    tab.element.animate({ translate: [`${side * 25}%`, '0'], opacity: [0, 1] }, { duration: 200, easing: 'ease-out' });
  }

  protected moveByKey(event: KeyboardEvent): void {
    const [index, count, forward] = [this.selectedIndex(), this.tabs().length, this.forward()];
    const wanted = { ArrowRight: index + forward, ArrowLeft: index - forward, Home: 0, End: count - 1 }[event.key];
    if (wanted === undefined) return;
    event.preventDefault();
    this.select((wanted + count) % count);
    this.buttons()[this.selectedIndex()].nativeElement.focus();
  }

  protected beginSwipe({ touches, target }: TouchEvent): void {
    const element = target as Element;
    const isOurs = touches.length === 1 && element.closest('pla-tabs') === this.host && !element.closest(OWN_SWIPES);
    this.swipeStart = isOurs ? { x: touches[0].clientX, y: touches[0].clientY } : undefined;
  }

  protected endSwipe({ changedTouches }: TouchEvent): void {
    const touch = changedTouches[0];
    if (!this.swipeStart) return;
    const [across, down] = [touch.clientX - this.swipeStart.x, touch.clientY - this.swipeStart.y];
    if (Math.abs(across) < Math.max(SWIPE_DISTANCE, 2 * Math.abs(down))) return;
    this.select(this.selectedIndex() - Math.sign(across) * this.forward());
  }

  private forward(): number {
    return getComputedStyle(this.host).direction === 'rtl' ? -1 : 1;
  }
}
