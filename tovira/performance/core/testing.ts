import type { PlayedGateway } from '@tovira/testing';

/** A person as the gateway sends them, with the type names that the cache needs to read a fragment. */
export const playedPerson = (id: string, firstName: string, lastName: string, jobTitle = 'Baker') => ({
  __typename: 'PerformanceUser',
  id,
  businessId: 'business-1',
  name: { __typename: 'PerformanceUserName', firstName, lastName, preferredName: null },
  customFields: {
    __typename: 'CustomFields',
    ORVENTA_DIRECTORY_FIELD: { __typename: 'DirectoryField', email: null, job_title: jobTitle },
  },
});

export const IDA = playedPerson('ida', 'Ida', 'Berg');
export const TOM = playedPerson('tom', 'Tom', 'Reed');

/** Ida is signed in, Tom is a colleague, and everybody has every right. */
export const playPeople = (server: PlayedGateway): PlayedGateway =>
  server
    .onGraphQl('currentUser', { currentUser: IDA })
    .onGraphQl('performancePersonById', ({ id }: { id: string }) => ({
      performancePersonById: [IDA, TOM].find(person => person.id === id) ?? null,
    }))
    .onGraphQl('peopleWithPermission', ({ ids }: { ids: string[] }) => ({ peopleWithPermission: ids }));
