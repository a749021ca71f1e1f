/*
 * Tests the photo service with a fake HTTP client whose answers each test releases by hand. Every
 * call of `get` adds an entry to `requests`, so its length counts the downloads. Pushing a logout
 * into `actions` plays the sign-out, and the state is rebuilt before each test.
 */
import { HttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { AuthActions, apiBaseUrl$ } from '@frame/contracts';
import { Actions } from '@ngrx/effects';
import { Subject, of } from 'rxjs';
import { EmployeePhotoService } from './employee-photo.service';

let actions: Subject<{ type: string }>;
let requests: { url: string; answer: Subject<Blob> }[];
let photos: EmployeePhotoService;

beforeEach(() => {
  actions = new Subject();
  requests = [];
  const get = (url: string) => {
    const answer = new Subject<Blob>();
    requests.push({ url, answer });
    return answer;
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: HttpClient, useValue: { get } },
      { provide: Actions, useValue: actions },
      { provide: apiBaseUrl$, useValue: of('https://gateway.example') },
    ],
  });
  let count = 0;
  // The counter starts again for each test, so the first picture is "blob:1".
  Object.assign(URL, { createObjectURL: () => `blob:${++count}`, revokeObjectURL: vi.fn() });
  photos = TestBed.inject(EmployeePhotoService);
});

function ask(id: string) {
  const answers: (string | null)[] = [];
  photos.getEmployeePhoto(id).subscribe(answer => answers.push(answer));
  return answers;
}

/**
 * Answers the latest request and completes it, as a real HTTP response does.
 */
function answer(content: Blob) {
  const { answer } = requests.at(-1)!;
  answer.next(content);
  answer.complete();
}

const picture = new Blob(['1'], { type: 'image/png' });

test('a picture is downloaded once for all who show it, and anew for the next user', () => {
  // The second call comes while the first download is running and joins it; the third, after the
  // answer, is served from the cache.
  const both = [ask('7|A'), ask('7|A')];
  answer(picture);
  expect([...both, ask('7|A')]).toEqual([['blob:1'], ['blob:1'], ['blob:1']]);
  expect(requests.map(({ url }) => url)).toEqual(['https://gateway.example/api/v2/employees/7/photo?coid=A']);

  actions.next(AuthActions.Logout());
  expect(URL.revokeObjectURL).toHaveBeenCalledWith('blob:1');
  ask('7|A');
  expect(requests).toHaveLength(2);
});

test('what arrives after signing out is not kept', () => {
  const late = ask('7|A');
  actions.next(AuthActions.Logout());
  // The sign-out has ended the stream, so this picture reaches nobody and the caller's list stays
  // empty.
  answer(picture);
  expect(late).toEqual([]);
  ask('7|A');
  expect(requests).toHaveLength(2);
});

test('a download that fails leaves no picture and can be tried again', () => {
  const failed = ask('7|A');
  requests[0]!.answer.error(new Error('offline'));
  const noImage = ask('7|A');
  answer(new Blob(['<html>'], { type: 'text/html' }));
  expect([failed, noImage]).toEqual([[null], [null]]);
  ask('7|A');
  // Three downloads: the error, the HTML answer and the new attempt, since neither null was
  // cached.
  expect(requests).toHaveLength(3);
});
