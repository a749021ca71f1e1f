/*
 * Lays out a modal with a fixed header, a scrolling middle and a bar above and below it. The
 * parent opens and closes it through `present` and `dismiss`; the header's close button only emits
 * `closeRequested`, so the parent decides whether to dismiss.
 */
import { Component, ElementRef, input, output, viewChild } from '@angular/core';
import { ZuvModal, ZuvNavHeader } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { IonContent } from '@ionic/angular/ion-content';
import { injectPresent, type ModalRef } from './present';

/** A full-screen `zuv-modal` that looks like a page. Slots: "actions" in the header, "top" and "bottom" stay in sight. */
@Component({
  selector: 'pta-modal',
  imports: [IonContent, TranslatePipe, ZuvModal, ZuvNavHeader],
  template: `
    <zuv-modal
      #modal
      [isFullScreen]="true"
      [noFullscreenScroll]="true"
      [trapFocus]="true"
      [attr.aria-label]="heading()">
      <div class="frame">
        <zuv-nav-header
          headerRole="group"
          [isOverlay]="true"
          [heading]="heading()"
          [subtitle]="subtitle()"
          [showMenuButton]="false"
          [showCloseButton]="true"
          [closeButtonAriaLabel]="'mobile.common.close' | translate"
          (zuvNavCloseButtonSelected)="closeRequested.emit()">
          <div slot="icons"><ng-content select="[slot=actions]" /></div>
        </zuv-nav-header>
        <div class="bar"><ng-content select="[slot=top]" /></div>
        <ion-content role="none"><ng-content /></ion-content>
        <div class="bar"><ng-content select="[slot=bottom]" /></div>
      </div>
    </zuv-modal>
  `,
  styles: `
    .frame {
      display: flex;
      flex-direction: column;
      height: 100%;
    }

    .bar {
      width: 100%;
      max-width: var(--pla-column);
      margin-inline: auto;
    }

    ion-content {
      --background: var(--zuv_sys_color_surface_lightDarker);

      flex: 1;
    }
  `,
})
export class PtaModalComponent {
  /**
   * Has to be called here, during construction, because it uses `inject`.
   */
  private readonly presentOverlay = injectPresent();
  /**
   * Without `read`, the query would give the directive's instance instead of the element, whose
   * methods are needed.
   */
  private readonly modal = viewChild<unknown, ModalRef>('modal', { read: ElementRef });

  readonly heading = input.required<string>();
  readonly subtitle = input<string>();
  readonly closeRequested = output();

  present(): Promise<void> {
    // Passes the query itself, not its result, so that it is read only after the next render.
    return this.presentOverlay(this.modal);
  }

  /**
   * Resolves without doing anything if the element isn't there.
   */
  async dismiss(): Promise<void> {
    await this.modal()?.nativeElement.dismiss();
  }
}
