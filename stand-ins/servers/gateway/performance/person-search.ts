/*
 * Finds people by name for the performance product. Query and names go through the same `plain`,
 * then matches are sorted by full name and cut to `size`.
 */
import { fullName, hasLeft } from '@stand-ins/records';
import type { MakeGatewayArea } from '../area';
import { hasPermission, performanceUserOf } from './people';

/**
 * NFD splits an accented letter into letter and mark, and the marks are dropped: "Zoë" becomes
 * "zoe".
 */
const plain = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

export const personSearchArea: MakeGatewayArea = () => ({
  performance: {
    typeDefs: `
      extend type Query {
        searchPeople(query: String!, size: Int!, feature: PerformanceFeature, permission: PerformancePermission): [PerformanceUser!]!
      }
    `,
    resolvers: {
      Query: {
        searchPeople: (
          _root,
          { query, size, feature }: { query: string; size: number; feature?: string },
          { company },
        ) => {
          // Each word may match anywhere in the name, in any order. A blank query matches
          // everybody.
          const words = plain(query).split(/\s+/);
          return company.people
            .filter(person => (feature ? hasPermission(person) : !hasLeft(person)))
            .filter(person =>
              words.every(word => plain(`${fullName(person)} ${person.preferredName ?? ''}`).includes(word)),
            )
            .sort((one, other) => fullName(one).localeCompare(fullName(other)))
            .slice(0, size)
            .map(person => performanceUserOf(company, person));
        },
      },
    },
  },
});
