import type { EventEmitter } from '@stencil/core';

export interface Debounced<A extends unknown[]> {
  (...args: A): void;
  /** Forgets a call that is still waiting. */
  cancel(): void;
}

/** Runs the function, with the last call's arguments, once calls have paused for the given milliseconds. */
export function debounce<A extends unknown[]>(run: (...args: A) => void, wait = 0): Debounced<A> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const debounced = (...args: A) => {
    clearTimeout(timer);
    timer = setTimeout(() => run(...args), wait);
  };
  return Object.assign(debounced, { cancel: () => clearTimeout(timer) });
}

export interface DebouncedEmitter<T> {
  emit(detail?: T): void;
  /** Sends a delayed event at once, for example when the user leaves the field. */
  flush(): void;
}

interface HeldEmission {
  send?: () => void;
  timer?: ReturnType<typeof setTimeout>;
}

/** An emitter and what it holds back, by each debounced emitter made from it. */
const origins = new WeakMap<object, { emitter: EventEmitter<unknown>; held: HeldEmission }>();

/**
 * An emitter that sends only the last of several emissions, once they have paused. Wrapping the result again changes
 * the delay; both then hold back the same emission.
 */
export function debounceEmitter<T>(emitter: EventEmitter<T> | DebouncedEmitter<T>, wait: number): DebouncedEmitter<T> {
  const origin = origins.get(emitter) ?? { emitter: emitter as EventEmitter<unknown>, held: {} };
  const { held } = origin;
  const flush = () => {
    clearTimeout(held.timer);
    const { send } = held;
    held.send = undefined;
    send?.();
  };
  const debounced: DebouncedEmitter<T> = {
    emit(detail) {
      clearTimeout(held.timer);
      held.send = () => origin.emitter.emit(detail);
      held.timer = setTimeout(flush, wait);
    },
    flush,
  };
  origins.set(debounced, origin);
  return debounced;
}

const FIRST_PAUSE = 200;

/** Tries a request up to `count` times, with growing pauses; fails with the last failure. */
export async function callAsyncWithCount<T>(count: number, request: () => Promise<T>): Promise<T> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await request();
    } catch (failure) {
      if (attempt >= count) throw failure;
      await new Promise(resume => setTimeout(resume, FIRST_PAUSE * 2 ** (attempt - 1)));
    }
  }
}
