/*
 * Checks that a closing spinner makes the page accessible again, even if a closed option selector
 * was added to it in the meantime.
 */
import { ApplicationRef, CUSTOM_ELEMENTS_SCHEMA, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { LoadingController } from '@frame/ui/overlays';
import { mountKit } from '../testing/mount-kit';
import { OptionSelectorModalComponent } from './option-selector-modal.component';

@Component({
  imports: [OptionSelectorModalComponent],
  template: `
    <ion-app>
      <div id="ion-view-container-root">
        @if (isLoaded()) {
          <!-- Ionic draws the modal only once this element has loaded. -->
          <zuv-list><pla-option-selector-modal titleKey="" [items]="[]" [currentItem]="null" /></zuv-list>
        }
      </div>
    </ion-app>
  `,
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
})
class LoadingPage {
  readonly isLoaded = signal(false);
}

test('the page can be used once it has loaded, even if the modal hasn’t been drawn by then', async () => {
  const page = await mountKit(LoadingPage);
  const root = document.querySelector('#ion-view-container-root')!;
  const loading = await TestBed.inject(LoadingController).create({});
  await loading.present();
  // The spinner has hidden the page from screen readers; without this, the last assertion could
  // pass trivially.
  expect(root.ariaHidden).toBe('true');
  page.isLoaded.set(true);
  // Renders at once, so that the selector is in the document before the spinner goes.
  TestBed.inject(ApplicationRef).tick();
  await loading.dismiss();
  expect(root.ariaHidden).toBeNull();
});
