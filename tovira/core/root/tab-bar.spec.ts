import { Component, importProvidersFrom } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { LoggerService, isLoggedIn$ } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { NavigationStoreModule, pageRegistry, pageRoutes } from '@frame/navigation';
import { providePageKit } from '@frame/ui/provide-page-kit';
import { provideEffects } from '@ngrx/effects';
import { provideStore } from '@ngrx/store';
import { EMPTY, of } from 'rxjs';
import { TabBarComponent } from './tab-bar.component';

@Component({ template: '' })
class AnyPage {}

test('a tab bar that comes back after a modal marks the page that is still open', async () => {
  TestBed.configureTestingModule({
    providers: [
      provideRouter(pageRoutes({ SearchPage: { component: AnyPage } })),
      providePageKit(),
      provideStore(),
      provideEffects(),
      importProvidersFrom(NavigationStoreModule.forRoot(pageRegistry, { provide: isLoggedIn$, useValue: of(true) })),
      { provide: LoggerService, useValue: {} },
      { provide: FeatureFlagsService, useValue: { isOn: () => of(true), hasAny: () => of(true) } },
      {
        provide: TranslationService,
        useValue: { currentLang$: EMPTY, onTranslationChange: EMPTY, shownText: (key: string) => key },
      },
    ],
  });
  await TestBed.inject(Router).navigateByUrl('/search');
  const fixture = TestBed.createComponent(TabBarComponent);
  await fixture.whenStable();
  const open: HTMLElement[] = [...fixture.nativeElement.querySelectorAll('[aria-current=page]')];
  expect(open.map(tab => tab.textContent?.trim())).toEqual(['pellora.Search']);
});
