/*
 * Defines the messages between the giving screens, the effects and the state. A load comes as a
 * trio: the request, its success with the data, and its failure with the error. Writes differ:
 * three kinds of request share one pair of outcomes, DonationSaved and DonationRefused, which
 * carry the write they answer.
 */
import { withPayload } from '@frame/contracts';
import { createAction, props, type Action } from '@ngrx/store';
import type {
  Campaign,
  CampaignDonations,
  CampaignsAnswer,
  Donation,
  DonationCompany,
  DonationDetails,
  DonationYearTotal,
  NewDonation,
  YearDonations,
} from './giving-api';

/**
 * Identifies a campaign's history. The effects also use it to load the shown history again after a
 * write.
 */
export interface CampaignYear {
  campaignId: string;
  year: number;
}

export const LoadCampaigns = createAction('[Giving] Load Campaigns', props<{ page: number }>());
/**
 * The page is added to the answer, which doesn't say which page it is.
 */
export const LoadCampaignsSuccess = createAction(
  '[Giving API] Load Campaigns Success',
  props<CampaignsAnswer & { page: number }>(),
);
export const LoadCampaignsFail = createAction('[Giving API] Load Campaigns Fail', props<{ error: unknown }>());

export const LoadDonationYear = createAction('[Giving] Load Donation Year', props<{ year: number }>());
/**
 * The totals cover the user's years, the donations just the requested one, whose number is in
 * donations.summary.year.
 */
export const LoadDonationYearSuccess = createAction(
  '[Giving API] Load Donation Year Success',
  props<{ totals: DonationYearTotal[]; donations: YearDonations }>(),
);
export const LoadDonationYearFail = createAction('[Giving API] Load Donation Year Fail', props<{ error: unknown }>());

export const LoadCampaignHistory = createAction('[Giving] Load Campaign History', props<CampaignYear>());
export const LoadCampaignHistorySuccess = createAction(
  '[Giving API] Load Campaign History Success',
  props<{ campaign: Campaign; donations: CampaignDonations }>(),
);
export const LoadCampaignHistoryFail = createAction(
  '[Giving API] Load Campaign History Fail',
  props<{ error: unknown }>(),
);

export const LoadDonationChoices = createAction('[Giving] Load Donation Choices', props<{ campaignId: string }>());
export const LoadDonationChoicesSuccess = createAction(
  '[Giving API] Load Donation Choices Success',
  props<{ campaign: Campaign; companies: DonationCompany[] }>(),
);
export const LoadDonationChoicesFail = createAction(
  '[Giving API] Load Donation Choices Fail',
  props<{ error: unknown }>(),
);

/**
 * Built with withPayload, so its data is under action.payload, unlike that of
 * OpenEditDonationModal, which lies on the action itself. The effect that opens the forms reads
 * each accordingly.
 */
export const OpenDonateModal = createAction('[Giving] Open Donate Modal', withPayload<{ campaignId: string }>());
export const OpenEditDonationModal = createAction('[Giving] Open Edit Donation Modal', props<{ donation: Donation }>());

/** Names the user's donations in the write queue. */
export const DONATIONS = 'donations';
export const SubmitDonation = createAction('[Giving] Submit Donation', props<{ donation: NewDonation }>());
export const ChangeDonation = createAction(
  '[Giving] Change Donation',
  props<{ donation: Donation; details: DonationDetails }>(),
);
export const StopDonation = createAction('[Giving] Stop Donation', props<{ campaignId: string }>());
export const DonationSaved = createAction('[Giving API] Donation Saved', props<{ write: Action }>());
/**
 * The error goes along because the effects reload the data for one kind of refusal and not for
 * others.
 */
export const DonationRefused = createAction(
  '[Giving API] Donation Refused',
  withPayload<{ write: Action; error: unknown }>(),
);
