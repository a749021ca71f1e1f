import { Pipe, type PipeTransform } from '@angular/core';

/**
 * The initials of the first and last word of a name, because many records contain only the full name: "José Álvarez
 * Núñez" becomes "JN".
 */
export function initialsOf(name: string | null | undefined): string {
  const words = (name ?? '').split(' ').filter(Boolean);
  return [words.at(0), words.at(-1)].map(word => (word ? [...word][0] : '')).join('');
}

@Pipe({ name: 'plaInitials' })
export class InitialsPipe implements PipeTransform {
  transform(name: string | null | undefined): string {
    return initialsOf(name);
  }
}
