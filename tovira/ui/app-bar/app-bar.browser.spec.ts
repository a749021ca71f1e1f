import { Component } from '@angular/core';
import { appSenderName, runningInLumeno } from '@frame/contracts';
import { page } from 'vitest/browser';
import { PlaSharedModule } from '../index';
import { mountKit } from '../testing/mount-kit';

@Component({
  imports: [PlaSharedModule],
  providers: [
    { provide: appSenderName, useValue: 'content' },
    { provide: runningInLumeno, useValue: false },
  ],
  template: '<pla-app-bar defaultHref="/pay" pageTitle="Statements" />',
})
class Statements {}

test('the way back says so in the user’s language', async () => {
  await mountKit(Statements);
  await expect.element(page.getByRole('button', { name: 'Back', exact: true })).toBeInTheDocument();
});
