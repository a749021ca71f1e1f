import type { LocalizedString } from '@frame/contracts';

const labelBy =
  (keys: Record<string, string | undefined>) =>
  (type: string): LocalizedString => {
    const translationKey = keys[type.toLowerCase()];
    return translationKey ? { translationKey } : { value: type };
  };

export const phoneLabelOf = labelBy({ home: 'pellora.HomePhone', work: 'pellora.WorkPhone' });
export const addressLabelOf = labelBy({
  home: 'mobile.people.homeAddress',
  mailing: 'mobile.people.mailingAddress',
  work: 'pellora.WorkAddress',
});
