/*
 * Keeps log lines in one list in the order of the calls, each with its level, so that tests can
 * filter them.
 */
import type { ClientLogger } from '../client/logger';

/** A logger for tests that collects its lines: `lines('error')`. */
export class RecordingLogger implements ClientLogger {
  readonly entries: { level: keyof ClientLogger; message: string; options?: unknown }[] = [];

  /**
   * `noteAt` returns an arrow function bound to this instance, so a method still works when it is
   * passed on by itself.
   */
  debug = this.noteAt('debug');
  info = this.noteAt('info');
  warn = this.noteAt('warn');
  error = this.noteAt('error');

  lines(level: keyof ClientLogger): string[] {
    return this.entries.filter(entry => entry.level === level).map(entry => entry.message);
  }

  private noteAt(level: keyof ClientLogger) {
    return (message: string, options?: unknown) => void this.entries.push({ level, message, options });
  }
}
