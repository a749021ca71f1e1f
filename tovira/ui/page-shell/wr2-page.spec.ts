import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { LoggerService, appSenderName, runningInLumeno } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { provideStore } from '@ngrx/store';
import { LumenoCommon } from '@shell/common';
import { of } from 'rxjs';
import { Wr2IframeService, Wr2RenderStyleService } from './embedding';
import { Wr2PageComponent } from './wr2-page.component';

async function setup({ inputs = {}, canGoBack = false, inShell = false, embedded = false }) {
  const done: string[] = [];
  const note = (what: string) => () => done.push(what);
  vi.spyOn(LumenoCommon.NAV, 'back').mockImplementation(note('shell') as never);
  TestBed.configureTestingModule({
    providers: [
      provideStore(),
      { provide: appSenderName, useValue: 'test' },
      { provide: runningInLumeno, useValue: inShell },
      { provide: IonRouterOutlet, useValue: { canGoBack: () => canGoBack } },
      { provide: NavController, useValue: { back: note('stack'), navigateBack: (route: string) => done.push(route) } },
      { provide: Location, useValue: { back: note('history') } },
      { provide: LoggerService, useValue: { error: note('error') } },
      { provide: TranslationService, useValue: { instant: String, shownText: String } },
      { provide: Wr2RenderStyleService, useValue: { isEmbedded$: of(embedded), delegatedAppBar$: of(embedded) } },
      { provide: Wr2IframeService, useValue: { updateParentNavTitle: (title: string) => done.push(title) } },
    ],
  });
  const fixture = TestBed.createComponent(Wr2PageComponent);
  fixture.nativeElement.classList.add('ion-page');
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  fixture.componentInstance.backButtonClicked.subscribe(note('page'));
  await fixture.whenStable();
  return { fixture, done };
}

test.each([
  [{ inputs: { overrideBackButton: 'true', parentRoute: '/news' } }, 'page'],
  [{ inputs: { parentRoute: '/news' }, canGoBack: true }, '/news'],
  [{ canGoBack: true, inShell: true }, 'stack'],
  [{ inShell: true }, 'shell'],
  [{}, 'history'],
])('with %j the way back is: %s', async (situation, way) => {
  const { fixture, done } = await setup(situation);
  fixture.componentInstance.onNavHeaderBack();
  expect(done).toEqual([way]);
});

test('embedded, it draws no app bar and reports its title: when it arrives, and at each entry', async () => {
  const { fixture, done } = await setup({ embedded: true });
  expect(fixture.nativeElement.querySelector('zuv-nav-header')).toBeNull();
  fixture.componentRef.setInput('pageTitle', 'News');
  await expect.poll(() => done).toEqual(['News']);
  fixture.nativeElement.dispatchEvent(new Event('ionViewDidEnter'));
  expect(done).toEqual(['News', 'News']);
});
