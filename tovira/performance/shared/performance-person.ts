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
