export interface PersonName {
  firstName?: string | null;
  lastName?: string | null;
  preferredName?: string | null;
}

/** A person in any of the gateway's shapes: with a name object, or with flat fields in either spelling. */
export interface PerformancePersonRecord extends PersonName {
  id?: string;
  /** The flat records of check-ins have a text here. */
  name?: PersonName | string | null;
  first_name?: string | null;
  last_name?: string | null;
  preferred_name?: string | null;
}

/** A person of the performance directory. */
export interface DirectoryPerson {
  id: string;
  name: PersonName;
  customFields?: { ORVENTA_DIRECTORY_FIELD?: { email?: string | null; job_title?: string | null } | null } | null;
}

export const DIRECTORY_PERSON_FRAGMENT = /* GraphQL */ `
  fragment directoryPerson on DirectoryPerson {
    id
    name {
      firstName
      lastName
      preferredName
    }
    customFields {
      ORVENTA_DIRECTORY_FIELD {
        email
        job_title
      }
    }
  }
`;
