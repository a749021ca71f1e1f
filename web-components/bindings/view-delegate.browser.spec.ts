/*
 * Runs overlays inside real Ionic navigation and checks that one left open closes, and frees the
 * page, when the user goes forward or back. The pay page offers four ways to open an overlay, and
 * the test runs once for each. Every run starts at home and goes on to the pay page, so that there
 * is a page to return to.
 */
import { Component, inject, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { ZuvModal } from '@bindings/generated/elements';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { provideIonicAngular } from '@ionic/angular/provide';
import { dialogController, modalController } from 'tembra';
import { defineCustomElements } from 'tembra/loader';
import { page, userEvent } from 'vitest/browser';
import { injectViewDelegate } from './view-delegate';

@Component({ template: '<button>Print {{ month() }}</button>' })
class PaySlip {
  readonly month = input('');
}

@Component({
  imports: [ZuvModal],
  template: `
    <button (click)="declared.present($event)">Declared</button>
    <button (click)="openView()">View</button>
    <button (click)="openElement($event)">Element</button>
    <zuv-modal #declared><p>Declared content</p></zuv-modal>
    <zuv-modal #inPlace disableAppend><p>In its place</p></zuv-modal>
    <button (click)="inPlace.present($event)">In place</button>
  `,
})
class PayPage {
  /**
   * Only the overlay with the Angular view is given this delegate; the other three have to close
   * without it.
   */
  private readonly delegate = injectViewDelegate();

  protected async openView() {
    const { delegate } = this;
    const modal = await modalController.create({ delegate, component: PaySlip, componentProps: { month: 'May' } });
    await modal.present();
  }

  protected async openElement(event: Event) {
    // A ready-made element serves as the content here, so neither Angular nor a delegate takes
    // part.
    const component = Object.assign(document.createElement('p'), { textContent: 'A plain element' });
    const dialog = await dialogController.create({ component, contentType: 'custom' });
    await dialog.present(event);
  }
}

@Component({ template: '<button>Home</button>' })
class HomePage {}

@Component({
  imports: [IonRouterOutlet],
  template: '<div style="position: relative; height: 600px"><ion-router-outlet /></div>',
})
class App {
  readonly pages = inject(NavController);
}

async function openPayPage(): Promise<App> {
  await defineCustomElements();
  TestBed.configureTestingModule({
    providers: [
      provideIonicAngular({ animated: false }),
      provideRouter([
        { path: 'home', component: HomePage },
        { path: 'pay', component: PayPage },
        { path: 'next', component: HomePage },
      ]),
    ],
  });
  const fixture = TestBed.createComponent(App);
  // The fixture has to follow changes by itself, because navigation and clicks alter the page
  // without a call to detectChanges.
  fixture.autoDetectChanges();
  document.body.append(fixture.nativeElement);
  await TestBed.inject(Router).navigateByUrl('/home');
  await expect.element(page.getByRole('button', { name: 'Home' })).toBeVisible();
  await fixture.componentInstance.pages.navigateForward('/pay');
  await expect.element(page.getByRole('button', { name: 'Declared' })).toBeVisible();
  return fixture.componentInstance;
}

/**
 * True once no element is inert, no overlay is marked as presented and the body may scroll again.
 * An overlay that vanished but left one of these behind would still block the page.
 */
const isFree = () =>
  !document.querySelector('[inert], .zuv-overlay-presented') && document.body.style.overflow !== 'hidden';

test.each([
  ['Declared', 'Declared content'],
  ['View', 'Print May'],
  ['Element', 'A plain element'],
  ['In place', 'In its place'],
])('an overlay that is left open closes when the user goes on, and when he goes back: %s', async (name, content) => {
  const { pages } = await openPayPage();
  const open = async () => {
    await userEvent.click(page.getByRole('button', { name, exact: true }));
    await expect.element(page.getByText(content)).toBeVisible();
    // Visible content alone isn't enough: leaving before the page is made inert could let isFree
    // pass too early.
    await vi.waitUntil(() => document.querySelector('[inert]'));
  };
  await open();
  await pages.navigateForward('/next');
  await vi.waitUntil(isFree);
  await pages.navigateBack('/pay');
  await expect.element(page.getByRole('button', { name: 'Declared' })).toBeVisible();
  // Opening the same overlay a second time shows that the forced closing left it usable after the
  // return.
  await open();
  await pages.navigateBack('/home');
  await vi.waitUntil(isFree);
  // A real click shows that the page underneath takes input again.
  await userEvent.click(page.getByRole('button', { name: 'Home' }));
});
