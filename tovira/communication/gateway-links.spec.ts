import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { apiBaseUrl$ } from '@frame/contracts';
import { of, type Observable } from 'rxjs';
import { GatewayLinksService } from './gateway-links.service';

const LINK = 'https://gateway.example/inbox/7/actions/APPROVE';

test.each<[string, boolean, (links: GatewayLinksService) => Observable<unknown>]>([
  ['an item', true, links => links.get(LINK)],
  ['a decision', false, links => links.post(LINK, {})],
])('%s whose page is left is aborted: %s', (_kind, isAborted, send) => {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: apiBaseUrl$, useValue: of('https://gateway.example/') },
    ],
  });
  send(TestBed.inject(GatewayLinksService)).subscribe().unsubscribe();
  expect(TestBed.inject(HttpTestingController).expectOne(LINK).cancelled).toBe(isAborted);
});
