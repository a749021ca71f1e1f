import { TestBed } from '@angular/core/testing';
import { TranslationService } from '@frame/language';
import { NavigationDataService, PagesService } from '@frame/navigation';
import { provideStore } from '@ngrx/store';
import { of } from 'rxjs';
import { TabBarComponent } from './tab-bar.component';

test('a tab bar that comes back after a modal marks the page that is still open', async () => {
  const pages = ['HomePage', 'InboxPage'].map(id => ({ id, route: id, label: { value: id } }));
  TestBed.configureTestingModule({
    providers: [
      provideStore({ router: () => ({ state: { primaryRoute: { component: 'InboxPage', params: {} } } }) }),
      { provide: NavigationDataService, useValue: {} },
      { provide: PagesService, useValue: { getTabPages: () => pages, isPageEnabled: () => of(true) } },
      { provide: TranslationService, useValue: {} },
    ],
  });
  const fixture = TestBed.createComponent(TabBarComponent);
  await fixture.whenStable();
  const open: HTMLElement[] = [...fixture.nativeElement.querySelectorAll('[aria-current=page]')];
  expect(open.map(tab => tab.textContent?.trim())).toEqual(['InboxPage']);
});
