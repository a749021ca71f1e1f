/*
 * Answers requests for pay statements: a short summary, a paged list, a single statement and its
 * PDF. All four start from `statementsOf`, which merges the statements of a person's payrolls and
 * adapts each to the reader. The summary and the list leave out the details, which the single
 * statement and the PDF need.
 */
import { type Company, fullName, nextPayDay, type Person, type User } from '@stand-ins/records';
import {
  type PayAmount,
  type PayItem,
  PayStatementsPath,
  type PayStatementsPageAnswer,
  type PaySummaryAnswer,
} from '@tovira/pay/statements/pay-statements-api';
import { makePdf, type PdfContent, type PdfSection } from '../../pdf';
import { badRequest, notFound } from '../../problem';
import { dayFor, documentFor, inLanguageOf } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { money, type Statement } from './insights';
import { payrollsOf } from './payroll';

const SUMMARY_SIZE = 4;
const PAGE_SIZE = 20;

interface Asker {
  company: Company;
  user: User;
}
interface OneStatement {
  Params: { coid: string; payId: string };
}

/**
 * Each payroll is newest first by itself, but joining several puts one company after the other, so
 * the whole is sorted again. Dates in year-month-day form sort correctly as text.
 */
const statementsOf = ({ company, user }: Asker) =>
  payrollsOf(company, user)
    .flatMap(payroll => payroll.statements.map(statement => payroll.shownTo(user, statement)))
    .sort((one, other) => other.payDate.localeCompare(one.payDate));

/**
 * Looks among the asker's own statements, so an id that belongs to someone else is simply not
 * found.
 */
function find(asker: Asker, { coid, payId }: OneStatement['Params']): Statement {
  const statement = statementsOf(asker).find(one => one.coid === coid && one.payId === payId);
  if (!statement) throw notFound('No such pay statement.');
  return statement;
}

/**
 * A property that is undefined disappears when the answer is written as JSON.
 */
const withoutDetails = (statement: Statement) => ({ ...statement, details: undefined });

function pdfOf(statement: Statement, reader: Person): Promise<Buffer> {
  const { summary, earnings, taxes, deductions, directDeposit, paidTimeOff } = statement.details;
  const say = (text: string, values = {}) => inLanguageOf(reader, text, values);
  const row = (name: string, { amount, ytdAmount = 0 }: PayAmount) => [
    name,
    money(amount, statement),
    money(ytdAmount, statement),
  ];
  // Hours follow the name of an item that has them, as in "Regular pay (56 hours)". Taxes,
  // deductions and the bonus show the name alone.
  const table = (heading: string, items: PayItem[], total: PayAmount): PdfSection => ({
    heading,
    columns: ['', 'This pay', 'Year to date'],
    rows: items.map(item => row(say(item.name) + (item.hours ? ` (${item.hours} ${say('hours')})` : ''), item)),
    total: row('Total', total),
  });
  // The three days must stay in the order of the names on the left.
  const [payDay, start, end] = [statement.payDate, statement.beginPayPeriod, statement.endPayPeriod].map(day =>
    dayFor(reader, day),
  );
  const content: PdfContent = {
    title: 'Pay statement',
    subtitle: `${statement.companyName} · ${fullName(reader)}`,
    sections: [
      {
        paragraphs: [say('Paid on {payDay} for {start} to {end}', { payDay, start, end })],
        total: row('Net pay', summary.NET_PAY!),
      },
      table('Earnings', earnings, summary.GROSS_PAY!),
      table('Taxes', taxes, summary.TAXES!),
      table('Deductions', deductions, summary.DEDUCTIONS!),
      { heading: 'Direct deposit', rows: directDeposit.map(({ name, amount }) => [name, money(amount, statement)]) },
      ...(paidTimeOff.length
        ? [
            {
              heading: 'Paid time off',
              rows: paidTimeOff.map(({ name, amount }) => [name, `${amount} ${say('hours')}`]),
            },
          ]
        : []),
    ],
  };
  return makePdf(documentFor(reader, content));
}

export const statementsArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get(PayStatementsPath.summary, (request, reply) => {
      const statements = statementsOf(request).slice(0, SUMMARY_SIZE).map(withoutDetails);
      if (!statements.length) return reply.code(204).send();
      return { nextPayDate: nextPayDay(), statements } satisfies PaySummaryAnswer;
    });
    gateway.get<{ Querystring: { page?: string } }>(PayStatementsPath.list, (request): PayStatementsPageAnswer => {
      // A missing page becomes NaN and fails the integer test, so there is no default page.
      const page = Number(request.query.page);
      if (!Number.isInteger(page) || page < 1) throw badRequest('"page" must be a number from 1.');
      const all = statementsOf(request);
      // With 45 statements, page 2 holds the 21st to the 40th and has more (45 > 40). Page 3 holds
      // the last five and has none (45 < 60). A page beyond the end is an empty list, not an
      // error.
      return {
        statements: all.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE).map(withoutDetails),
        hasMore: all.length > page * PAGE_SIZE,
      };
    });
    gateway.get<OneStatement>(PayStatementsPath.one, request => find(request, request.params));
    gateway.get<OneStatement>(PayStatementsPath.pdf, async (request, reply) =>
      reply.type('application/pdf').send(await pdfOf(find(request, request.params), request.user)),
    );
  },
});
