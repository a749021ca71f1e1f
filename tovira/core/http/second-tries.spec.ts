import { startApp } from '@tovira/testing';
import { catchError, defer, lastValueFrom, of, throwError } from 'rxjs';
import { SecondTries } from './second-tries.service';

const LOST = new Error('The connection was reset.');

test('only what a lost try has made is not made again; equal records that are wanted are', async () => {
  const [tries, made] = [(await startApp()).get(SecondTries), [{ id: 'old' }]];
  const save = (outcome: 'answered' | 'lost after' | 'lost before') => {
    const make$ = defer(() => {
      if (outcome !== 'lost before') made.push({ id: `new ${made.length}` });
      return outcome === 'answered' ? of(made.at(-1)!) : throwError(() => LOST);
    });
    const alike$ = defer(() => of([...made]));
    return lastValueFrom(tries.make('form', { title: 'Baker' }, make$, alike$).pipe(catchError(() => of(LOST))));
  };
  expect(await save('lost before')).toBe(LOST);
  expect(await save('lost after')).toBe(LOST);
  expect(await save('answered')).toEqual({ id: 'new 1' });
  tries.forget('form');
  expect(await save('answered')).toEqual({ id: 'new 2' });
});
