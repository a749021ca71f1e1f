import { Injectable, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import { BehaviorSubject, type Observable } from 'rxjs';
import { openTextStore, type TextStore } from './key-value-drivers';

/** Stores values on the device without encryption. Use `SecureStorageService` for tokens and the like. */
@Injectable({ providedIn: 'root' })
export class StorageService {
  private readonly page = inject(pageWindow);
  private readonly ready = new BehaviorSubject(false);
  private store?: Promise<TextStore>;

  /** True once the store can be used. Stays false if the device has none. */
  readonly storageReady: Observable<boolean> = this.ready.asObservable();

  constructor() {
    // Reads and writes report the error.
    this.init().catch(() => undefined);
  }

  /** Opens the store. Later calls wait for the same one. */
  async init(): Promise<void> {
    this.store ??= openTextStore(this.page);
    await this.store;
    if (!this.ready.value) this.ready.next(true);
  }

  async set<T>(key: string, value: T): Promise<T> {
    await (await this.opened()).set(key, JSON.stringify(value ?? null));
    return value;
  }

  /** A stored value, or null. */
  async get<T>(key: string): Promise<T | null> {
    const text = await (await this.opened()).get(key);
    return text === null ? null : (JSON.parse(text) as T);
  }

  async keys(): Promise<string[]> {
    return (await this.opened()).keys();
  }

  async remove(key: string): Promise<void> {
    await (await this.opened()).remove(key);
  }

  private opened(): Promise<TextStore> {
    return (this.store ??= openTextStore(this.page));
  }
}
