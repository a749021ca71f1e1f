/*
 * Opens the model page against a test server and checks above all which pay statement is posted
 * for a calculation. The rule behind many of the tests is that whatever the user has not touched
 * goes back exactly as it came. These tests call setup, which registers the replies, waits for the
 * page and returns the array that collects the posted statements. As requests arrive
 * asynchronously, expectations on that array wait first. The last three tests need no page and
 * call the mapping functions directly.
 */
import { EnvironmentInjector, createComponent } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ME, openPage, refusal } from '@tovira/testing';
import * as area from '../pay.area';
import { claimedDependentsTotal, formValueOf } from './federal/w4-form';
import { ModelMyPayDetailPage } from './model-my-pay-detail.page';
import {
  ModelMyPayPath as Path,
  StateTaxInputType,
  type StateTaxInput,
  type LastRegularPaySetting,
  type ModelledPayStatement,
} from './model-my-pay-api';
import { ModelMyPayFrequency } from './pay-types';
import { newDeduction, newEarning } from './rows/new-rows';
import { mapTaxSettingsToTaxInputs } from './state/state-tax-inputs';

/**
 * One filing status has two codes: S, and S2 for two jobs. The test of formValueOf relies on S2
 * leading back to S.
 */
const STATUSES = [{ filingStatusCode: 'S', twoJobsFilingStatusCode: 'S2', text: 'Single' }];
/**
 * Blind has no counterpart among the state elections of SETTING, and the last test expects the
 * mapping to leave it out.
 */
const INPUTS = [
  { id: 'Exempt', type: StateTaxInputType.boolean, text: 'Exempt here' },
  { id: 'TotalAllowancesClaimed', type: StateTaxInputType.number, text: 'Allowances here' },
  { id: 'Blind', type: StateTaxInputType.boolean, text: 'Blind' },
];
/**
 * The single earning makes up the whole statement, so the take-home pay equals the amount. A last
 * pay of 2000 and a calculated one of 1900 give the "- $100.00" that the first test waits for.
 */
const paid = (amount: number) => ({
  earnings: [{ description: 'Salary', calculatedAmount: amount }],
  deductions: [],
  taxes: [],
});
/**
 * The record ids 3 and 7 leave a gap on purpose of the id test: a new id taken from the number of
 * rows would differ from one taken from the highest id. Tests about a state's current form replace
 * outdatedStateForm with null.
 */
const SETTING: LastRegularPaySetting = {
  payDate: '2024-05-03',
  paid: paid(2000),
  workAddress: null,
  outdatedStateForm: { stateTaxInputs: INPUTS },
  payStatement: {
    companyId: ME.companyId,
    payFrequency: ModelMyPayFrequency.BIWEEKLY,
    earnings: [{ ...newEarning(0), description: 'Salary', flatAmount: 2000, fromLastPayStatement: true }],
    deductions: [3, 7].map(id => ({
      ...newDeduction(id),
      description: `Plan ${id}`,
      flatAmount: id,
      fromLastPayStatement: true,
    })),
    federalTaxSettings: {
      filingStatus: 'S',
      has2020FederalW4: false,
      allowances: 2,
      exemptFromIncomeTax: false,
      socTaxExempt: true,
      medicareTaxExempt: true,
      additionalWithholding: 5,
    },
    stateAbbreviation: 'MD',
    stateTaxSettings: { totalAllowancesClaimed: 4, exempt: false },
    localTaxes: [],
  },
};

async function setup(setting = SETTING, inputs: StateTaxInput[] = INPUTS) {
  // The handler of the calculation fills this array while the test runs, so its length is also the
  // number of calculations requested so far.
  const sent: ModelledPayStatement[] = [];
  const app = await openPage('model-my-pay', {
    area,
    flags: ['CORE_MYSELF_PAY_MODEL_MY_PAY_VIEW'],
    server: server => {
      server.on('GET', Path.lastRegularPay, setting);
      server.on('GET', Path.choices, {
        taxCategories: [],
        federalFilingStatuses: STATUSES,
        federal2020FilingStatuses: STATUSES,
        states: [
          { abbreviation: 'MD', name: 'Maryland' },
          { abbreviation: 'PA', name: 'Pennsylvania' },
        ],
      });
      // A refused W-4 request must not keep the page from opening, and the elections in these
      // tests come from the last pay alone.
      server.on('GET', Path.currentW4, refusal(404));
      server.on('GET', Path.stateTaxInputs, { stateTaxInputs: inputs });
      server.on('GET', Path.stateFilingStatuses, STATUSES);
      server.on('GET', Path.countiesWithLocalTaxes, []);
      // The comma expression records the body and then yields the reply. Without its second part,
      // the reply would be the new array length that push returns. The result is 1900 whatever was
      // sent.
      server.on('POST', Path.calculate, ({ body }) => (sent.push(body as ModelledPayStatement), paid(1900)));
    },
  });
  // Tests may press buttons right after setup only because the form has been rendered by then.
  await app.shows('Work state');
  return { app, sent };
}

// The pattern expects the allowances before the exemption, although INPUTS lists them the other
// way round, and a "No" for an exemption of false. Once the difference in pay is shown, the
// request has been answered, so the array can be compared without another wait.
test('an untouched model sends the last pay as it is, elections on old forms included', async () => {
  const { app, sent } = await setup();
  await app.shows('Social Security and Employee Medicare');
  await app.shows(/Allowances here\s*4\s*Exempt here\s*No/);
  await app.press('Calculate');
  await app.shows('- $100.00');
  expect(sent).toEqual([SETTING.payStatement]);
});

// Running these elections through electionsOf would add an otherIncome of 0 and other fields that
// the server left out. Equality therefore holds only if untouched elections bypass that
// conversion.
test('the elections on a new W-4 are sent as they came, even if the server has left some out', async () => {
  const federalTaxSettings = { filingStatus: 'S', has2020FederalW4: true, dependentAmount: 500 };
  const payStatement = { ...SETTING.payStatement, federalTaxSettings };
  const { app, sent } = await setup({ ...SETTING, payStatement });
  await app.shows('Are you subject to federal income tax?');
  await app.press('Calculate');
  await vi.waitFor(() => expect(sent).toEqual([payStatement]));
});

test('deductions without a tax category and missing W-4 elections are sent as they came', async () => {
  // Destructuring takes the category out of the new deduction, so the row starts with an empty
  // category code. That code must not turn into a category when the statement is put together.
  const { taxCategory: _none, ...deduction } = { ...newDeduction(3), description: 'Club', fromLastPayStatement: true };
  const payStatement = { ...SETTING.payStatement, deductions: [deduction], federalTaxSettings: null };
  const { app, sent } = await setup({ ...SETTING, payStatement });
  await app.shows('Club');
  await app.shows('Are you subject to federal income tax?');
  await app.press('Calculate');
  await vi.waitFor(() => expect(sent).toEqual([payStatement]));
});

// Each row pairs the state elections with a text that must appear for them. Elections without
// useFederalElections count as the state's own, as in the second and third rows, while null counts
// as using the federal ones, as in the last row.
test.each([
  [
    { useFederalElections: false, filingStatus: 'S', additionalWithholding: 40 },
    /Filing Status.*Single.*more than one job/,
  ],
  // A server may leave out what is false.
  [{ additionalWithholding: 40 }, 'Are you subject to state income tax?'],
  [{ filingStatus: 'S', allowances: 3 }, /Filing Status.*Single/],
  [{ useFederalElections: true, additionalWithholding: 25 }, /Additional withholding\s*\$25\.00/],
  [null, 'Use my federal W-4 elections'],
])('in a state that uses the W-4, the elections %j are shown and sent', async (state, shown) => {
  const payStatement = { ...SETTING.payStatement, stateTaxSettings: state };
  // This is the only input the state asks for, which marks it as a state that uses the W-4 instead
  // of a form of its own.
  const uses: StateTaxInput = { id: 'UseFederalSettings', type: StateTaxInputType.boolean, text: 'Use' };
  const { app, sent } = await setup({ ...SETTING, outdatedStateForm: null, payStatement }, [uses]);
  await app.shows(shown);
  await app.press('Calculate');
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  expect(sent[0].stateTaxSettings).toEqual(state);
});

// The cases are elections that do not fit the state's own form: none at all, federal ones, and one
// with a field that the form does not have. They survive the first calculation, and only an edit
// replaces them with the values of the form.
test.each([null, { useFederalElections: true, additionalWithholding: 20 }, { exempt: true, allowances: 3 }])(
  'in a state with a form of its own, the elections %j are sent as they came, until something is changed',
  async state => {
    const payStatement = { ...SETTING.payStatement, stateTaxSettings: state };
    const options = [{ code: 'S', text: 'Single' }];
    const status = { id: 'StateFilingStatus', type: StateTaxInputType.list, text: 'Status here', options };
    // The default gives the status a value that the user has not chosen. The first expectation
    // shows that this value does not slip into elections nobody has changed.
    const inputs = [...INPUTS, { ...status, defaultValue: 'S' }];
    const { app, sent } = await setup({ ...SETTING, outdatedStateForm: null, payStatement }, inputs);
    await app.shows('Allowances here');
    await app.press('Calculate');
    await vi.waitFor(() => expect(sent).toHaveLength(1));
    expect(sent[0].stateTaxSettings).toEqual(state);

    // The typed text "2" has to arrive as the number 2, and the edit also turns
    // useFederalElections to false, whatever it was before.
    await app.fill('pla-model-my-pay-state-tax-form pla-form-item', '2');
    await app.press('Calculate');
    await vi.waitFor(() => expect(sent).toHaveLength(2));
    expect(sent[1].stateTaxSettings).toMatchObject({ useFederalElections: false, totalAllowancesClaimed: 2 });
  },
);

// MFS is missing from the options and the default is S, so a form rebuilt on the return to
// Maryland could easily end up with S. The test expects MFS and the county tax to come back
// instead.
test('users who go back to their own state find its local taxes, and a filing status that is no longer offered', async () => {
  const tax = { taxCode: 'FRE', description: 'Frederick County', typeDescription: 'County tax' };
  const payStatement = {
    ...SETTING.payStatement,
    stateTaxSettings: { useFederalElections: false, filingStatus: 'MFS' },
    localTaxes: [{ ...tax, isNonResident: false, isEmployerTax: false }],
  };
  const options = [{ code: 'S', text: 'Single' }];
  const { app, sent } = await setup({ ...SETTING, outdatedStateForm: null, payStatement }, [
    { id: 'StateFilingStatus', type: StateTaxInputType.list, text: 'Status here', options, defaultValue: 'S' },
  ]);
  // The index counts from 1, as nth-of-type does, so with the states in setup 1 is Maryland and 2
  // is Pennsylvania. Waiting until the sheet has gone keeps the next call from clicking in the one
  // that is closing.
  const choose = async (index: number) => {
    (await app.find('pla-model-my-pay-state-taxes pla-select')).click();
    (await app.find(`ion-action-sheet [role=radio]:nth-of-type(${index})`)).click();
    await vi.waitUntil(() => !document.querySelector('ion-action-sheet'));
  };
  await app.shows('Frederick County');
  await choose(2);
  await app.shows('No local tax withholding');
  await choose(1);
  await app.shows('Frederick County');
  await app.press('Calculate');
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  expect(sent[0]).toMatchObject(payStatement);
});

// The employee has a School and a County tax, but the address offers only County. Saving without
// another address keeps both; choosing one leaves just the County tax.
test('taxes that aren’t offered for the employee’s address stay until they choose another address', async () => {
  const tax = (taxCode: string) => ({
    ...{ taxCode, description: `Tax of ${taxCode}`, typeDescription: `Kind of ${taxCode}` },
    ...{ isNonResident: false, isEmployerTax: false },
  });
  const payStatement = { ...SETTING.payStatement, localTaxes: [tax('School'), tax('County')] };
  const { app, sent } = await setup({ ...SETTING, outdatedStateForm: null, workAddress: '1 Mill Road', payStatement });
  // Replies can still be added after setup, as long as it happens before the editor is opened and
  // asks for them.
  app.server.on('GET', Path.addressTaxes, { stateAbbreviation: 'MD', groups: { Home: [tax('County')] } });
  app.server.on('GET', Path.addresses, ['2 Quay Street']);
  // The modal must be gone before the press on Calculate, which is a button of the page below it.
  const save = async () => {
    await app.shows('These are the taxes available for your area.');
    await app.press('Save');
    await vi.waitUntil(() => !document.querySelector('ion-modal'));
    await app.press('Calculate');
  };
  await app.press('Edit');
  await save();
  // The newest request is compared each time, because every save is followed by a calculation of
  // its own.
  await vi.waitFor(() => expect(sent.at(-1)?.localTaxes).toEqual(payStatement.localTaxes));
  await app.press('Edit');
  await app.press('Change address');
  await app.fill('pla-search-modal', 'quay');
  (await app.find('pla-search-modal zuv-list-item')).click();
  await save();
  await vi.waitFor(() => expect(sent.at(-1)?.localTaxes).toEqual([tax('County')]));
});

// The refusal must come before any request, hence the empty array. Going back then has to restore
// the old elections completely, so that the statement equals that of the last pay again.
test('an empty new W-4 is refused, and going back calculates with the current elections', async () => {
  const { app, sent } = await setup();
  document.querySelector<HTMLElement>('pla-model-my-pay-federal-taxes pla-try-new-form-banner zuv-button')!.click();
  await app.shows('New W-4 form');
  await app.press('Calculate');
  await app.shows('There are one or more errors below');
  expect(sent).toEqual([]);
  await app.press('Go back to my current elections');
  await app.shows('There is a new W-4 form.');
  await app.press('Calculate');
  await vi.waitFor(() => expect(sent).toEqual([SETTING.payStatement]));
});

// Deleting Plan 7 leaves 3 as the highest id in the list, yet the new row must get 8. With 7 it
// would be taken for the deleted deduction and merged with its data.
test('an added deduction needs a description and never takes the id of a deleted one', async () => {
  const { app } = await setup();
  // Element ids count rows from 0 while the announcements count from 1, so header 1 belongs to
  // "Deduction 2".
  document.querySelector<HTMLElement>('#deduction-header-1')!.click();
  document.querySelector<HTMLElement>('[data-record="7"] .fields > zuv-button')!.click();
  await app.shows('Deduction 2, Plan 7, Deleted, List Updated');
  await app.press('Add deduction');
  await app.shows('Deduction 2, Added, List Updated');
  expect(document.activeElement?.closest('li')?.dataset['record']).toBe('8');
  await app.press('Calculate');
  await app.shows('Description is required.');
});

test('a failed calculation shows an error and keeps the form', async () => {
  const { app } = await setup();
  // This reply takes the place of the one from setup, so the page loads normally and only the
  // calculation fails.
  app.server.on('POST', Path.calculate, refusal(500));
  await app.press('Calculate');
  await app.shows('Model My Pay is unable to provide the pay calculations');
  await app.shows('Plan 7');
});

test('the model stays when an older page is destroyed late', async () => {
  const { app } = await setup();
  // A second instance of the page is created and destroyed while the first is open. The details
  // must still find the model, and they show 2,000 because nothing has been calculated here.
  createComponent(ModelMyPayDetailPage, { environmentInjector: TestBed.inject(EnvironmentInjector) }).destroy();
  await app.press('View details');
  await app.shows(/Salary\s*\$2,000.00\s*Total/);
});

test('a filing status code for two jobs shows its filing status with the box ticked', () => {
  const settings = { ...SETTING.payStatement.federalTaxSettings!, filingStatus: 'S2' };
  expect(formValueOf(settings, STATUSES)).toMatchObject({
    selectorFilingStatus: 'S',
    hasTwoJobs: true,
    hasMultipleJobs: true,
  });
});

// The same claims give totals that are 400 apart, so the amounts must depend on the year passed in
// and not on the current date. The 10.5 of other credits keeps its cents in both.
test.each([
  [2025, 4510.5],
  [2026, 4910.5],
])('the claimed dependents total uses the amounts of %i', (year, total) => {
  expect(claimedDependentsTotal({ qualifyingChildren: 2, otherDependents: 1, otherTaxCredits: 10.5 }, year)).toBe(
    total,
  );
});

// Null settings mean that the federal elections are used, hence true. The other known inputs keep
// an entry without a value, which toEqual treats like an undefined one.
test('without state settings only "use federal" has a value, and unknown inputs have no entry', () => {
  expect(mapTaxSettingsToTaxInputs([{ ...INPUTS[0], id: 'UseFederalSettings' }, ...INPUTS], null)).toEqual([
    { id: 'UseFederalSettings', value: true },
    { id: 'Exempt' },
    { id: 'TotalAllowancesClaimed' },
  ]);
});
