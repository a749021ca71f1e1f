/*
 * Tests the view delegate without real overlays: a plain div plays the container, and a page
 * component supplies the injection context. The views are attached and removed directly through
 * the delegate, while a static counter on the slip component tells how often one was destroyed.
 */
import { Component, inject, InjectionToken, input, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { injectViewDelegate } from './view-delegate';

const COMPANY = new InjectionToken<string>('company');

@Component({
  selector: 'app-pay-slip',
  template: `{{ company }}: {{ month() }} {{ opened() }}<button (click)="opened.set('opened')">Open</button>`,
  host: { '(zuvViewDidEnter)': 'opened.set("shown")' },
})
class PaySlipComponent {
  /**
   * Shared by all tests, so setup resets it to zero before each one.
   */
  static destroyed = 0;
  readonly company = inject(COMPANY);
  readonly month = input('');
  readonly opened = signal('closed');
  /**
   * Not an input, so the delegate has to assign it to the instance instead of calling setInput.
   */
  modal?: HTMLElement;
  ngOnDestroy() {
    PaySlipComponent.destroyed++;
  }
}

@Component({ template: '', providers: [{ provide: COMPANY, useValue: 'Harbour' }] })
class PayPage {
  /**
   * Created in a field initializer because the delegate injects the page's services, including the
   * company that the slip shows.
   */
  readonly views = injectViewDelegate();
}

function setup() {
  PaySlipComponent.destroyed = 0;
  const page = TestBed.createComponent(PayPage);
  const panel = document.createElement('div');
  // The view must go in above this footer rather than at the end.
  panel.innerHTML = '<footer slot="modal-footer"></footer>';
  return { page, panel, views: page.componentInstance.views };
}

test('an overlay shows a live Angular view with what its page provides, and destroys it', async () => {
  const { panel, views } = setup();
  const props = { month: 'May', modal: panel };
  const view = await views.attachViewToDom(panel, PaySlipComponent, props, ['zuv-page']);
  expect(view.textContent).toContain('Harbour: May closed');
  expect([view.className, view.nextElementSibling?.localName]).toEqual(['zuv-page', 'footer']);

  view.dispatchEvent(new CustomEvent('zuvViewDidEnter'));
  // The view belongs to no fixture; the tick reaches it because the delegate attached it to the
  // application.
  TestBed.tick();
  expect(view.textContent).toContain('shown');
  view.querySelector('button')!.click();
  TestBed.tick();
  expect(view.textContent).toContain('opened');

  await views.removeViewFromDom(panel, view);
  // The one child left in the panel is the footer.
  expect([view.isConnected, panel.childElementCount, PaySlipComponent.destroyed]).toEqual([false, 1, 1]);
});

test('destroying a page destroys the views in its overlays', async () => {
  const { page, panel, views } = setup();
  await views.attachViewToDom(panel, PaySlipComponent);
  // Nothing removes the view first, so the count of 1 comes from the page's own destruction.
  page.destroy();
  expect(PaySlipComponent.destroyed).toBe(1);
});

test('a plain element can be shown, too', async () => {
  const { panel, views } = setup();
  const element = await views.attachViewToDom(panel, 'section', { title: 'Plain' });
  expect([panel.firstElementChild, element.title]).toEqual([element, 'Plain']);
  await views.removeViewFromDom(panel, element);
  expect(panel.contains(element)).toBe(false);
});
