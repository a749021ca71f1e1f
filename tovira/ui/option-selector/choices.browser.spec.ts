/*
 * Browser tests that open the selectors over a small mounted page and act as a user would, by
 * tapping, typing and pressing keys. They check what a choice hands back to its caller, where a
 * sheet is placed, and where the focus goes after sheets and forms close. Overlays are looked up
 * in the whole document, so most tests wait for theirs to be gone before the final assertions.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { giveBackRootAfterOverlays } from '@frame/ui/root-after-overlays';
import { page, userEvent } from 'vitest/browser';
import {
  ActionMenuService,
  AppBarActionService,
  FormOpener,
  OptionSelectorService,
  PlaSharedModule,
  SelectionModalService,
} from '../index';
import { mountKit } from '../testing/mount-kit';
import { SelectorMode } from './selector-configuration';

/**
 * Host page with a year field. It collects the emitted years in order, so a test can also see that
 * nothing was emitted. Two tests open it a second time as the content of a form, which puts two
 * buttons named 2026 in the document.
 */
@Component({
  imports: [PlaSharedModule],
  template: ` <pla-year-selector [years]="[2026, 2025]" [selectedYear]="2026" (yearSelected)="years.push($event)" /> `,
})
class Choices {
  readonly years: number[] = [];
}

/**
 * Takes the last match, because the page below and an overlay can both contain a button of the
 * same name. `exact` keeps a longer name that merely contains this one from matching.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
const tick = (name: string) => page.getByText(name, { exact: true }).click();
/**
 * Polls until no such element is left in the document, since closing is animated. Pass a narrower
 * selector if another overlay is meant to stay open.
 */
const closed = (overlays = 'ion-action-sheet, ion-modal') =>
  expect.poll(() => document.querySelector(overlays)).toBeNull();
const options = ['Bakery', 'Packing', 'Shop'].map(name => ({ value: name, label: { value: name } }));

test('with few options, a tap on one selects it, and cancelling the sheet selects nothing', async () => {
  const { years } = await mountKit(Choices);
  // Both answers write to the same `years`, cancelling first. A single 2025 at the end therefore
  // also proves that the cancelled round emitted nothing.
  for (const answer of [page.getByRole('button', { name: 'Cancel' }), page.getByRole('radio', { name: '2025' })]) {
    await page.getByRole('button', { name: /2026/ }).click();
    await answer.click();
    await closed();
  }
  expect(years).toEqual([2025]);
});

test('an action menu returns the selected action, and nothing after Escape', async () => {
  await mountKit(Choices);
  const menuOptions = [{ title: 'Take a photo', uid: 'camera' }];
  const show = () => TestBed.inject(ActionMenuService).show({ menuOptions });

  const chosen = show();
  await tick('Take a photo');
  expect(await chosen).toBe('camera');

  const dismissed = show();
  // Escape goes to the focused element, so the key must wait until the focus is inside the sheet.
  await expect.poll(() => document.activeElement?.closest('ion-action-sheet')).toBeTruthy();
  await userEvent.keyboard('{Escape}');
  expect(await dismissed).toBeUndefined();
});

test('a sheet opens beside the pressed button on a wide screen, and at the bottom of a narrow one', async () => {
  await mountKit(Choices);
  const button = page.getByRole('button', { name: /2026/ });
  const open = async (width: number) => {
    await page.viewport(width, 800);
    await button.click();
    // Waits until the entry is completely visible, so that the sheet isn't measured while it is
    // still sliding in.
    await expect.element(page.getByRole('radio', { name: '2025' })).toBeInViewport({ ratio: 1 });
    const sheet = document.querySelector('.action-sheet-wrapper')!.getBoundingClientRect();
    await page.getByRole('button', { name: 'Cancel' }).click();
    await closed();
    return sheet;
  };
  // Registered before the first resize, so the following tests get their viewport back even if an
  // assertion here fails.
  onTestFinished(() => page.viewport(390, 844));
  // The button is measured after `open(1000)`, while the viewport is still wide. The sheet's top
  // must be 4 px below the button, give or take less than half a pixel. In the narrow case its
  // bottom must equal the viewport's height of 800.
  expect((await open(1000)).top).toBeCloseTo(button.element().getBoundingClientRect().bottom + 4, 0);
  expect((await open(390)).bottom).toBe(800);
});

test.each(['with the tap', 'after it'])('an action runs before its sheet has closed: %s', async when => {
  await mountKit(Choices);
  // Gives undefined once the sheet has left the document. As the handler's result, it records
  // whether the sheet was still there when the action ran.
  const sheetOf = () => document.querySelector('ion-action-sheet')?.tagName;
  const handler = vi.fn(sheetOf);
  const menu = TestBed.inject(AppBarActionService).showActionSheet([
    { label: { value: 'Edit' }, needsTap: when === 'with the tap', handler },
  ]);
  await tick('Edit');
  await menu;
  expect(handler.mock.results).toMatchObject([{ value: 'ION-ACTION-SHEET' }]);
});

test('the second tap of a double tap doesn’t reach what the first one has opened', async () => {
  await mountKit(Choices);
  const next = document.createElement('div');
  next.style.cssText = 'position: fixed; inset: 0; z-index: 21000';
  onTestFinished(() => next.remove());
  let tapped: Element | null = null;
  // Covers the whole viewport at the moment the sheet starts to close, then looks up what a tap in
  // the middle would hit. The sheet must still be on top there, or the second tap would land on
  // the new layer.
  const openNext = () => {
    document.body.append(next);
    tapped = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
  };
  document.addEventListener('willDismiss', openNext, { once: true });
  const chosen = TestBed.inject(ActionMenuService).show({ menuOptions: [{ title: 'Edit', uid: 'edit' }] });
  await tick('Edit');
  await chosen;
  expect(tapped!.closest('ion-action-sheet')).toBeTruthy();
});

test('a form that was chosen in a menu returns the focus to the menu’s button', async () => {
  await mountKit(Choices);
  const button = page.getByRole('button', { name: /2026/ });
  const focused = () => button.element().matches(':focus');
  // The button needs the focus before the menu opens, because that is the place the focus has to
  // return to after two overlays.
  (button.element() as HTMLElement).focus();
  const menu = TestBed.inject(ActionMenuService).show({ menuOptions: [{ title: 'Edit', uid: 'edit' }] });
  await tick('Edit');
  await menu;
  void TestBed.inject(FormOpener).open(async () => Choices, undefined, 'Edit');
  // Waits for the sheet alone: the form is already opening as an `ion-modal`, so the default
  // selector would wait for that one too.
  await closed('ion-action-sheet');
  await expect.poll(() => document.querySelector('ion-modal.show-modal:focus-within')).toBeTruthy();
  await userEvent.keyboard('{Escape}');
  await closed();
  await expect.poll(focused).toBe(true);
});

test('a choice in a form returns the focus to its field', async () => {
  await mountKit(Choices);
  const app = document.createElement('ion-app');
  // Provides the root element in the document before `giveBackRootAfterOverlays` is called.
  app.innerHTML = '<div id="ion-view-container-root"></div>';
  document.body.append(app);
  onTestFinished(() => app.remove());
  giveBackRootAfterOverlays(document);
  void TestBed.inject(FormOpener).open(async () => Choices, undefined, 'Edit');
  await expect.poll(() => document.querySelector('ion-modal.show-modal:focus-within')).toBeTruthy();
  // The last match is the field inside the form; the first belongs to the mounted page.
  const field = page.getByRole('button', { name: /2026/ }).last().element() as HTMLElement;
  field.focus();
  await userEvent.keyboard('{Enter}');
  await page.getByRole('radio', { name: '2025' }).click();
  await closed('ion-action-sheet');
  // Checked without polling: the field must have the focus again by the time the sheet is gone.
  expect(field.matches(':focus')).toBe(true);
  await userEvent.keyboard('{Escape}');
  await closed();
});

test('a search in a multiple selection keeps what was selected before', async () => {
  await mountKit(Choices);
  const handler = vi.fn();
  await TestBed.inject(SelectionModalService).show({
    mode: SelectorMode.MULTI_SELECT,
    enableSearch: true,
    options,
    actions: [{ label: { value: 'Apply' }, isPrimary: true, handler }],
  });
  await tick('Bakery');
  await userEvent.fill(document.querySelector('zuv-searchbar input')!, 'sho');
  // Makes sure that the search has taken effect and the selected option is no longer listed;
  // otherwise the test would prove nothing.
  await expect.element(page.getByText('Bakery')).not.toBeInTheDocument();
  await tick('Shop');
  await press('Done');
  await closed();
  // One call with one argument, the array of both values. The button reads "Done", yet it runs the
  // handler of the primary action "Apply".
  expect(handler.mock.calls).toEqual([[['Bakery', 'Shop']]]);
});

test('each action is a button that asks for a selection, then gets it and closes the page', async () => {
  await mountKit(Choices);
  const handler = vi.fn();
  TestBed.inject(OptionSelectorService).show({
    mode: SelectorMode.MULTI_SELECT,
    options,
    actions: [{ label: { value: 'Archive' }, handler }],
  });
  await press('Archive');
  // Clicking the message waits for it to appear, which shows that the first press asked for a
  // selection. The single call at the end shows that this press didn't run the handler.
  await page.getByText('Choose at least one.').click();
  await press('OK');
  await tick('Packing');
  await press('Archive');
  await closed();
  expect(handler.mock.calls).toEqual([[['Packing']]]);
});
