import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { page, userEvent } from 'vitest/browser';
import {
  ActionMenuService,
  AppBarActionService,
  OptionSelectorService,
  PlaSharedModule,
  SelectionModalService,
} from '../index';
import { mountKit } from '../testing/mount-kit';
import { SelectorMode } from './selector-configuration';

@Component({
  imports: [PlaSharedModule],
  template: ` <pla-year-selector [years]="[2026, 2025]" [selectedYear]="2026" (yearSelected)="years.push($event)" /> `,
})
class Choices {
  readonly years: number[] = [];
}

const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
const tick = (name: string) => page.getByText(name, { exact: true }).click();
const closed = () => expect.poll(() => document.querySelector('ion-action-sheet, ion-modal')).toBeNull();
const options = ['Bakery', 'Packing', 'Shop'].map(name => ({ value: name, label: { value: name } }));

test('with few options, a tap on one selects it, and cancelling the sheet selects nothing', async () => {
  const { years } = await mountKit(Choices);
  for (const answer of [page.getByRole('button', { name: 'Cancel' }), page.getByRole('radio', { name: '2025' })]) {
    await page.getByRole('button', { name: /2026/ }).click();
    await answer.click();
    await closed();
  }
  expect(years).toEqual([2025]);
});

test('a selection counts before its sheet has closed', async () => {
  const { years } = await mountKit(Choices);
  const atEnd = new Promise<number[]>(resolve =>
    document.addEventListener('ionActionSheetDidDismiss', () => resolve([...years]), { once: true }),
  );
  await page.getByRole('button', { name: /2026/ }).click();
  await page.getByRole('radio', { name: '2025' }).click();
  expect(await atEnd).toEqual([2025]);
});

test('an action menu returns the selected action, and nothing after Escape', async () => {
  await mountKit(Choices);
  const menuOptions = [{ title: 'Take a photo', uid: 'camera' }];
  const show = () => TestBed.inject(ActionMenuService).show({ menuOptions });

  const chosen = show();
  await tick('Take a photo');
  expect(await chosen).toBe('camera');

  const dismissed = show();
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
    await expect.element(page.getByRole('radio', { name: '2025' })).toBeInViewport({ ratio: 1 });
    const sheet = document.querySelector('.action-sheet-wrapper')!.getBoundingClientRect();
    await page.getByRole('button', { name: 'Cancel' }).click();
    await closed();
    return sheet;
  };
  onTestFinished(() => page.viewport(390, 844));
  expect((await open(1000)).top).toBeCloseTo(button.element().getBoundingClientRect().bottom + 4, 0);
  expect((await open(390)).bottom).toBe(800);
});

test('an action that needs the tap runs before its sheet has closed, any other afterwards', async () => {
  await mountKit(Choices);
  const ranIn: (string | undefined)[] = [];
  const action = (value: string, needsTap: boolean) => ({
    label: { value },
    needsTap,
    handler: () => ranIn.push(document.querySelector('ion-action-sheet')?.tagName),
  });
  for (const name of ['Choose a file', 'Edit']) {
    const menu = TestBed.inject(AppBarActionService).showActionSheet([
      action('Choose a file', true),
      action('Edit', false),
    ]);
    await tick(name);
    await menu;
  }
  expect(ranIn).toEqual(['ION-ACTION-SHEET', undefined]);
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
  await expect.element(page.getByText('Bakery')).not.toBeInTheDocument();
  await tick('Shop');
  await press('Done');
  await closed();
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
  await page.getByText('Choose at least one.').click();
  await press('OK');
  await tick('Packing');
  await press('Archive');
  await closed();
  expect(handler.mock.calls).toEqual([[['Packing']]]);
});
