import { expect, test } from 'vitest';
import { answerFor, dayFor, inLanguageOf, sortedFor, usesAmPm } from './reader-language';

test.each([
  ['en', 'March 2, 2031', true, 'Vacation'],
  ['uk', '2 March 2031', false, 'Vacation'],
  ['ca', 'March 2, 2031', true, 'Vacation'],
  ['fr', '2 mars 2031', false, 'Vacances'],
  ['ff', '2 mars 2031', false, 'Vacances'],
])('texts for a reader of "%s"', (language, day, amPm, plan) => {
  const reader = { language };
  expect([dayFor(reader, '2031-03-02'), usesAmPm(reader), inLanguageOf(reader, 'Vacation')]).toEqual([day, amPm, plan]);
});

test('a response keeps its codes, whatever the reader’s language', () => {
  const phone = { type: 'Work', description: 'Work', number: '8195550159', overtime: ['Double time'] };
  expect(answerFor({ language: 'fr' }, [phone])).toEqual([
    { ...phone, description: 'Travail', overtime: ['Temps double'] },
  ]);
});

test('a list follows the names in the reader’s language', () => {
  const sorted = (language: string) => sortedFor({ language }, ['Spain', 'Netherlands', 'Germany'], name => name);
  expect([sorted('en'), sorted('fr')]).toEqual([
    ['Germany', 'Netherlands', 'Spain'],
    ['Germany', 'Spain', 'Netherlands'],
  ]);
});
