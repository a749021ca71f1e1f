import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  ElementRef,
  NgModule,
  afterRenderEffect,
  inject,
  input,
  viewChild,
  type TemplateRef,
} from '@angular/core';
import { PopoverPositioning, type PopoverAlignment, type PopoverPlacement } from './popover-positioning';

/** A small popover that points at an element. It is visible as long as it is in the page's template. */
@Component({
  selector: 'pla-caret-popover',
  imports: [NgTemplateOutlet],
  template: `
    <span #caret class="caret"></span>
    @if (template(); as template) {
      <ng-container *ngTemplateOutlet="template; context: { model: context() }" />
    } @else {
      <span [innerHTML]="title()"></span>
    }
  `,
  // As a native popover in the top layer, it is positioned relative to the window, even if the page is moved or
  // clipped.
  host: { role: 'tooltip', popover: 'manual', '[attr.title]': 'null' },
  styles: `
    :host {
      position: fixed;
      inset: auto;
      z-index: 1000;
      width: max-content;
      max-width: min(18rem, 80vw);
      margin: 0;
      padding: var(--zuv_ref_spacing_08) 12px;
      border: 0;
      border-radius: 8px;
      background: var(--zuv_sys_color_surface_dark);
      color: var(--zuv_sys_color_text_highEmphasis_onDark);
      font-size: 0.875rem;
      overflow: visible;
    }

    .caret {
      position: absolute;
      width: 7px;
      height: 7px;
      background: inherit;
    }
  `,
})
export class CaretPopoverComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly caretElm = viewChild.required<ElementRef<HTMLElement>>('caret');

  readonly target = input.required<Element>();
  readonly placement = input<PopoverPlacement>('top');
  readonly alignment = input<PopoverAlignment>('center');
  readonly offset = input(10);
  readonly template = input<TemplateRef<{ model: unknown }>>();
  readonly context = input<unknown>();
  /** HTML, which is sanitised. Used if there is no template. */
  readonly title = input('');

  constructor() {
    afterRenderEffect(() => {
      // Reposition it when its content changes, because that changes its size.
      void [this.title(), this.template(), this.context()];
      this.host.togglePopover?.(true);
      const caret = this.caretElm().nativeElement;
      const [content, target] = [this.host.getBoundingClientRect(), this.target().getBoundingClientRect()];
      const side = PopoverPositioning.determinePlacement(this.placement(), content, target, this.offset());
      place(this.host, PopoverPositioning.positionContent(side, content, target, this.offset(), this.alignment()));
      place(
        caret,
        PopoverPositioning.positionCaret(side, content, target, caret.getBoundingClientRect(), this.alignment()),
      );
      caret.style.clipPath = `polygon(${CARET_SHAPES[side]})`;
    });
  }
}

const CARET_SHAPES = {
  right: '0 50%, 100% 0, 100% 100%',
  left: '0 0, 100% 50%, 0 100%',
  top: '0 0, 100% 0, 50% 100%',
  bottom: '50% 0, 100% 100%, 0 100%',
};

function place({ style }: HTMLElement, { top, left }: { top: number; left: number }): void {
  Object.assign(style, { top: `${top}px`, left: `${left}px` });
}

/** Holds the popover's component. @public */
@NgModule({ imports: [CaretPopoverComponent], exports: [CaretPopoverComponent] })
export class PopoverLibraryModule {}
