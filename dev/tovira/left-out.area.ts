import { Component, inject, makeEnvironmentProviders } from '@angular/core';
import { ActivatedRoute } from '@angular/router';

@Component({
  host: { class: 'no-auth-page' },
  template: `
    <h1>This page isn’t built</h1>
    <p>
      Run <code>npm run dev -- {{ areas }}</code>
    </p>
  `,
  styles: ':host { display: block; padding: 1rem; }',
})
class LeftOutPage {
  protected readonly areas = inject(ActivatedRoute).snapshot.data['areas'];
}

/**
 * With `npm run dev -- pay`, this stands in for the other areas.
 * @param areas what to give to the command instead
 */
export const leftOut = (areas: string) => ({
  routes: [{ path: '**', component: LeftOutPage, data: { areas } }],
  provideArea: () => makeEnvironmentProviders([]),
});
