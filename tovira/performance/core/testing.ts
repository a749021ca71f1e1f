import type { FakeGateway } from '@tovira/testing';

/** A person as the gateway sends them, with the type names by which the cache tells records apart. */
export const fakePerson = (id: string, firstName: string, lastName: string, jobTitle = 'Baker') => ({
  __typename: 'PerformanceUser',
  id,
  businessId: 'business-1',
  name: { __typename: 'PerformanceUserName', firstName, lastName, preferredName: null },
  customFields: {
    __typename: 'CustomFields',
    ORVENTA_DIRECTORY_FIELD: { __typename: 'DirectoryField', email: null, job_title: jobTitle },
  },
});

export const IDA = fakePerson('ida', 'Ida', 'Berg');
export const TOM = fakePerson('tom', 'Tom', 'Reed');

/** Ida is signed in, Tom is a colleague, and everybody has every right. */
export const playPeople = (server: FakeGateway): FakeGateway =>
  server
    .onGraphQl('currentUser', { currentUser: IDA })
    .onGraphQl('performancePersonById', ({ id }: { id: string }) => ({
      performancePersonById: [IDA, TOM].find(person => person.id === id) ?? null,
    }))
    .onGraphQl('peopleWithPermission', ({ ids }: { ids: string[] }) => ({ peopleWithPermission: ids }));
