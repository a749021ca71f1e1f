/*
 * Checks the pipes and the person class as plain objects: each is made with new and called
 * directly, with no Angular test setup.
 */
import { expect, it } from 'vitest';
import {
  I18nPipe,
  PerformanceFeedbackSubjectPersonPipe,
  PerformanceFullNamePipe,
  PerformanceInterpolationPipe,
  PerformancePerson,
} from './performance.pipes';

// A name object wins over the flat fields even if it has gaps, so the fifth person is “Ames”
// without the flat “Robert”. If name is null or a text, the flat fields count. An empty preferred
// name is treated as missing.
it.each([
  [{ name: { firstName: 'Robert', preferredName: 'Bob', lastName: 'Ames' } }, 'Bob Ames'],
  [{ name: { firstName: 'Robert', preferredName: '', lastName: 'Ames' } }, 'Robert Ames'],
  [{ name: null, preferred_name: 'Bob', firstName: 'Robert', last_name: 'Ames' }, 'Bob Ames'],
  [{ name: 'Robert Ames', first_name: 'Robert', last_name: 'Ames' }, 'Robert Ames'],
  [{ name: { lastName: 'Ames' }, firstName: 'Robert' }, 'Ames'],
  [null, ''],
])('shows %j as "%s"', (person, name) => {
  expect(new PerformanceFullNamePipe().transform(person)).toBe(name);
});

// Case is ignored, so “FR-ca” finds “fr-CA”. The bare “fr” isn't taken for “fr-CA” and falls back
// to American English.
it.each([
  ['FR-ca', 'Salut'],
  ['fr', 'Hello'],
  [undefined, 'Hello'],
])('picks for the language %s the text "%s"', (tag, text) => {
  // The first entry has no tag and must be passed over without an error.
  const resources = [{ text: '?' }, { languageTag: 'fr-CA', text: 'Salut' }, { languageTag: 'en-us', text: 'Hello' }];
  expect(new I18nPipe().transform({ resources }, tag)).toBe(text);
});

// A record with a name key is a person and comes back as the same object; one with a title is an
// item. An item without people gives undefined, a record with neither key null.
it('finds the person whom an item is about', () => {
  const pipe = new PerformanceFeedbackSubjectPersonPipe();
  const person = { name: { firstName: 'Ada' } };
  expect(pipe.transform(person)).toBe(person);
  expect(pipe.transform({ title: 'Skills', subjectPeople: [person] })).toBe(person);
  expect(pipe.transform({ title: 'Skills', subjectPeople: [] })).toBeUndefined();
  expect(pipe.transform({ id: '1' })).toBeNull();
});

// As a replacement string, “$&” would insert the matched placeholder again; the result of a
// replacer function is inserted as it is.
it('fills placeholders literally, and shows no key for a missing value', () => {
  const text = new PerformanceInterpolationPipe().transform('{{SKILL_NAME}} in {{PROJECT_NAME}}', { SKILL_NAME: '$&' });
  expect(text).toBe('$& in …');
});

it('counts only a person with subordinates as a manager', () => {
  const person = new PerformancePerson({ id: '1' });
  person.team = { subordinates: [] };
  expect(person.isManager).toBe(false);
  person.team = { subordinates: [{}] };
  expect(person.isManager).toBe(true);
});
