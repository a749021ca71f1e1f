/*
 * Keeps the giving part of the store: the paged campaign list, the totals by year, the donations
 * of one chosen year, the history of one campaign in one year, and what the open form needs. A
 * load starts with an action that marks its field as loading; a success or failure action then
 * fills the field or records the error. The chosen year and the chosen campaign are stored next to
 * their data, so that donations of another choice aren't carried into a new load. A saved donation
 * resets both donation fields, but leaves the campaigns, the totals and the form alone.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { pageAfter } from '@tovira/core/state/next-page';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import type { Campaign, CampaignDonations, DonationCompany, DonationYearTotal, YearDonations } from './giving-api';
import * as Giving from './giving.actions';

type CampaignHistory = Loadable<{ campaign: Campaign; donations: CampaignDonations } | null>;

interface GivingState {
  /**
   * Rows are told apart by campaignId, through idOf, both when a page is added and when the next
   * page is worked out.
   */
  campaigns: Paged<Campaign>;
  /**
   * Has no loading state of its own: it arrives in the same success action as yearDonations, and
   * stays as it was when that load fails.
   */
  yearTotals: DonationYearTotal[];
  /** The year of the donations tab, once it has been opened. */
  shownYear: number | null;
  yearDonations: Loadable<YearDonations | null>;
  /** The campaign and year of the history page, once it has been opened. */
  shownHistory: Giving.CampaignYear | null;
  /**
   * Belongs to shownHistory. Read it through historyOf, or the history of one campaign could
   * appear on the page of another.
   */
  history: CampaignHistory;
  /** What the open form needs. */
  choices: Loadable<{ campaign: Campaign; companies: DonationCompany[] } | null>;
}

const idOf = ({ campaignId }: Campaign) => campaignId;

/**
 * Also the source of the blank values that the reducer and historyOf fall back to, so a change
 * here alters what a reset means.
 */
const initialState: GivingState = {
  campaigns: noPages(),
  yearTotals: [],
  shownYear: null,
  yearDonations: notLoaded(null),
  shownHistory: null,
  history: notLoaded(null),
  choices: notLoaded(null),
};

/**
 * Gives the stored history only if it is for the wanted campaign and year, else the blank one.
 * Object.is is needed because NaN === NaN is false: with a plain comparison, a page without a year
 * would never get its own history.
 */
const historyOf = (
  { shownHistory, history }: GivingState,
  { campaignId, year }: Giving.CampaignYear,
): CampaignHistory =>
  // The year is NaN if the address has none.
  shownHistory?.campaignId === campaignId && Object.is(shownHistory.year, year) ? history : initialState.history;

/** The form stays open after a lost response, and its total shows whether the donation was made. */
const withNewTotal = ({ value, ...rest }: GivingState['choices'], campaigns: Campaign[]): GivingState['choices'] => {
  // The loaded page may not contain the form's campaign, or no form data may be there yet. Either
  // way the value stays as it is, and the loading state or error in the rest is kept too.
  const campaign = campaigns.find(({ campaignId }) => campaignId === value?.campaign.campaignId);
  return { ...rest, value: value && campaign ? { ...value, campaign } : value };
};

export const givingFeature = createFeature({
  name: 'giving',
  reducer: createReducer(
    initialState,
    on(Giving.LoadCampaigns, (state): GivingState => ({ ...state, campaigns: loading(state.campaigns) })),
    on(Giving.LoadCampaignsSuccess, (state, { campaigns, hasMore, page }): GivingState => ({
      ...state,
      campaigns: withPage(
        state.campaigns,
        {
          rows: campaigns,
          next: pageAfter({ page, rows: campaigns, hasMore }, state.campaigns.value, idOf),
          isFirst: page === 1,
        },
        idOf,
      ),
      choices: withNewTotal(state.choices, campaigns),
    })),
    on(Giving.LoadCampaignsFail, (state, { error }): GivingState => ({
      ...state,
      campaigns: failed(state.campaigns, error),
    })),

    on(Giving.LoadDonationYear, (state, { year }): GivingState => ({
      ...state,
      shownYear: year,
      yearDonations: loading(year === state.shownYear ? state.yearDonations : initialState.yearDonations),
    })),
    on(Giving.LoadDonationYearSuccess, (state, { totals, donations }): GivingState => ({
      ...state,
      yearTotals: totals,
      yearDonations: loaded(donations),
    })),
    on(Giving.LoadDonationYearFail, (state, { error }): GivingState => ({
      ...state,
      yearDonations: failed(state.yearDonations, error),
    })),

    on(Giving.LoadCampaignHistory, (state, { campaignId, year }): GivingState => ({
      ...state,
      shownHistory: { campaignId, year },
      history: loading(historyOf(state, { campaignId, year })),
    })),
    on(Giving.LoadCampaignHistorySuccess, (state, { campaign, donations }): GivingState => ({
      ...state,
      history: loaded({ campaign, donations }),
    })),
    on(Giving.LoadCampaignHistoryFail, (state, { error }): GivingState => ({
      ...state,
      history: failed(state.history, error),
    })),

    on(Giving.LoadDonationChoices, (state): GivingState => ({ ...state, choices: loading(initialState.choices) })),
    on(Giving.LoadDonationChoicesSuccess, (state, { campaign, companies }): GivingState => ({
      ...state,
      choices: loaded({ campaign, companies }),
    })),
    on(Giving.LoadDonationChoicesFail, (state, { error }): GivingState => ({
      ...state,
      choices: failed(state.choices, error),
    })),

    // The donations in the store are outdated now, and must not stay on the screen if the reload fails.
    on(Giving.DonationSaved, (state): GivingState => ({
      ...state,
      yearDonations: initialState.yearDonations,
      history: initialState.history,
    })),
  ),
});

/**
 * Each call makes a new selector with its own memory, so a caller should keep the result instead
 * of calling this again for every read.
 */
export const selectCampaignHistory = (wanted: Giving.CampaignYear) =>
  createSelector(givingFeature.selectGivingState, state => historyOf(state, wanted));

/** Newest first, with the current year even if nothing has been deducted in it yet. */
export const selectDonationYears = createSelector(givingFeature.selectYearTotals, totals =>
  [...new Set(totals.flatMap(({ year }) => [year, new Date().getFullYear()]))].sort((one, other) => other - one),
);
