/*
 * Holds what the other performance areas share about people: ids, the shapes sent to clients, the
 * permission check, refusals and paging. `PEOPLE` adds the root schema, whose resolvers look a
 * person up in the request's company and pass the result through `performanceUserOf`. Ids are
 * derived from the `eeid` on every call and stored nowhere, so a lookup compares derived ids
 * instead of taking them apart.
 */
import { coidsOf, findPerson, fullName, type Company, type Person, hasLeft } from '@stand-ins/records';
import type {
  CurrentPerformanceUser,
  ListedPerson,
  PageInfo,
  PerformanceFeature,
} from '@tovira/performance/core/performance-api';
import { GraphQLError } from 'graphql';
import type { GatewayGraphQlContext, GraphQlPart } from '../graphql-part';

/** Demo users without access to check-ins and feedback. */
const WITHOUT_RIGHTS = ['owen.castellanos'];

/** The performance product has its own ids for people. */
export const performanceId = ({ eeid }: Person): string => `person-${eeid}`;

/**
 * Gives undefined for an unknown or malformed id. People who have left are found too, so a caller
 * that must exclude them has to check `hasPermission` itself.
 */
export function personById(company: Company, id: string): Person | undefined {
  return company.people.find(person => performanceId(person) === id);
}

export const businessIdOf = (company: Company): string => `business-${company.id}`;

/**
 * One object serves `CurrentUser`, `NamedUser` and `PerformanceUser`. GraphQL sends only fields
 * that the type declares and the query selects, so `businessId` stays out of reach in the two
 * types that lack it.
 */
export function performanceUserOf(company: Company, person: Person): CurrentPerformanceUser {
  const { firstName, lastName, preferredName, email, jobTitle } = person;
  return {
    id: performanceId(person),
    businessId: businessIdOf(company),
    name: { firstName, lastName, preferredName },
    customFields: { ORVENTA_DIRECTORY_FIELD: { email, job_title: jobTitle } },
  };
}

/** For the types `ListedPerson` and `DescribedPerson`, without duplicates. */
export function listedPeople(company: Company, ids: string[]): ListedPerson[] {
  // Filtering the company's people, not mapping the ids, is what removes duplicates and skips
  // unknown ids. The result therefore follows the company's order, not that of `ids`.
  return company.people
    .filter(person => ids.includes(performanceId(person)))
    .map(person => ({
      uuid: performanceId(person),
      name: fullName(person),
      first_name: person.firstName,
      last_name: person.lastName,
      preferred_name: person.preferredName,
      email: person.email,
      job_title: person.jobTitle,
    }));
}

/** The same fields for every feature. */
export function hasPermission(person: Person): boolean {
  return !hasLeft(person) && !WITHOUT_RIGHTS.includes(person.account?.userName ?? '');
}

/** Throw this in a resolver, because the server hides the messages of all other errors. */
export const refuse = (message: string, code = 'BAD_USER_INPUT'): Error =>
  new GraphQLError(message, { extensions: { code } });

/**
 * Returns nothing when the user may go on and throws otherwise, so call it before reading or
 * changing data. The feature only appears in the message; the decision is the same for each.
 */
export function requirePermission({ user }: GatewayGraphQlContext, feature: PerformanceFeature): void {
  if (!hasPermission(user)) throw refuse(`The user lacks the right to ${feature}.`, 'FORBIDDEN');
}

const LARGEST_PAGE = 25;

/** Pages count from 0. Who asks for larger ones gets these all the same. */
export function pageOf<Row>(all: Row[], number = 0, wantedSize = 20): { rows: Row[]; page: PageInfo } {
  // With 60 rows and a wanted size of 40, the size becomes 25 and there are 3 pages; page 2 holds
  // rows 50 to 59. Clients must go on with the returned `size`, not the one they asked for.
  const size = Math.min(wantedSize, LARGEST_PAGE);
  if (number < 0 || size < 1) throw refuse('There is no such page.');
  // A page past the end has no rows but correct totals, and an empty list has 0 pages.
  return {
    rows: all.slice(number * size, (number + 1) * size),
    page: { number, size, totalElements: all.length, totalPages: Math.ceil(all.length / size) },
  };
}

/**
 * The root of the schema, which check-ins, feedback and talent extend. Its types have only the fields that the real
 * gateway has promised: a query for any other one would fail there.
 */
export const PEOPLE: GraphQlPart = {
  typeDefs: `
    type Query {
      currentUser: CurrentUser!
      userByEeidAndCoid(eeid: String!, coid: String!): NamedUser
      performancePersonById(id: String!): PerformanceUser
      peopleWithPermission(ids: [String!]!, feature: PerformanceFeature!, permission: PerformancePermission!): [String!]!
    }
    type Mutation {
      "Changes nothing; shows that the gateway takes writes."
      ping: Boolean!
    }
    enum PerformanceFeature { NU_PERFORMANCE_CHECK_IN NU_PERFORMANCE_FEEDBACK }
    enum PerformancePermission { RD WR }
    type CurrentUser { id: ID! businessId: String! name: PerformanceUserName }
    type NamedUser { id: ID! name: PerformanceUserName }
    type PerformanceUser { id: ID! name: PerformanceUserName customFields: CustomFields }
    type PerformanceUserName { firstName: String lastName: String preferredName: String }
    type CustomFields { ORVENTA_DIRECTORY_FIELD: DirectoryField }
    type DirectoryField { email: String job_title: String }
    type ListedPerson { uuid: String! name: String first_name: String last_name: String preferred_name: String }
    type DescribedPerson {
      uuid: String! name: String first_name: String last_name: String preferred_name: String
      email: String job_title: String
    }
    type RecordId { id: ID! }
    type PageInfo { number: Int! size: Int! totalElements: Int! totalPages: Int! }
  `,
  resolvers: {
    Query: {
      currentUser: (_root, _arguments, { company, user }) => performanceUserOf(company, user),
      userByEeidAndCoid: (_root, { eeid, coid }: { eeid: string; coid: string }, { company }) => {
        const person = findPerson(company, eeid);
        // The `coid` must be one of the person's own. A mismatch gives null, just like an unknown
        // `eeid`.
        return person && coidsOf(company, person).includes(coid) ? performanceUserOf(company, person) : null;
      },
      performancePersonById: (_root, { id }: { id: string }, { company }) => {
        const person = personById(company, id);
        return person ? performanceUserOf(company, person) : null;
      },
      // Answers with the subset of `ids` whose people have permission, in the company's order and
      // each once. `feature` and `permission` don't affect the result.
      peopleWithPermission: (_root, { ids }: { ids: string[] }, { company }) =>
        company.people
          .filter(hasPermission)
          .map(performanceId)
          .filter(id => ids.includes(id)),
    },
    Mutation: { ping: () => true },
  },
};
