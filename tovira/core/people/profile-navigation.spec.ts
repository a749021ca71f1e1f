import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { FeatureFlagsService } from '@frame/feature-flags';
import { NavigationDataService } from '@frame/navigation';
import { Subject, of } from 'rxjs';
import { MyselfDataService } from './myself-data.service';
import { MyselfNavigationService } from './profile-navigation';

@Component({ template: '' })
class AnyPage {}

test.each([
  { page: 'still on the page where they asked for it', url: '/', opened: 1 },
  { page: 'on another page by then', url: '/pay', opened: 0 },
])(
  'if the user’s record loads late, their hub opens $opened times for users who are $page',
  async ({ url, opened }) => {
    const [myself, forward] = [new Subject(), vi.fn()];
    TestBed.configureTestingModule({
      providers: [
        provideRouter([{ path: '**', component: AnyPage }]),
        { provide: MyselfDataService, useValue: { getMyself: () => myself } },
        { provide: FeatureFlagsService, useValue: { hasAny: () => of(true) } },
        { provide: NavigationDataService, useValue: { forward } },
      ],
    });
    TestBed.inject(MyselfNavigationService).gotoMyself();
    await TestBed.inject(Router).navigateByUrl(url);
    myself.next({ id: 'E1|C1' });
    expect(forward).toHaveBeenCalledTimes(opened);
  },
);
