/*
 * Turns the type of a phone number or address into a label to show.
 */
import type { LocalizedString } from '@frame/contracts';

const labelBy =
  (keys: Record<string, string | undefined>) =>
  (type: string): LocalizedString => {
    // The keys are lower case, so 'WORK' finds `work`; an unlisted type such as 'Other' is shown
    // as it is.
    const translationKey = keys[type.toLowerCase()];
    return translationKey ? { translationKey } : { value: type };
  };

export const phoneLabelOf = labelBy({
  cellular: 'mobile.person.cellularPhone',
  fax: 'mobile.person.fax',
  home: 'pellora.HomePhone',
  pager: 'mobile.people.phone.pager',
  work: 'pellora.WorkPhone',
});
export const addressLabelOf = labelBy({
  home: 'mobile.people.homeAddress',
  mailing: 'mobile.people.mailingAddress',
  work: 'pellora.WorkAddress',
});
