/*
 * Provides the news posts and the boxes they belong to. Ages are stored as a number of days, but
 * dates inside the texts are worked out once, when the module loads, and stay the same until it is
 * loaded again. A post refers to its box by id.
 */
import { addWorkdays, dayInWords, today } from './calendar';

export interface NewsPost {
  /**
   * One of the ids in CONTENT_BOXES. The type is a plain string, so the compiler doesn't notice a
   * misspelt one.
   */
  boxId: string;
  title: string;
  daysAgo: number;
  /** HTML, in which "{files}" is replaced by the URL of the post's embedded files. */
  text: string;
  /** "elsewhere": its address is on another server, which asks for no token. */
  hasThumbnail?: true | 'elsewhere';
  /** The file name, if the post consists of a PDF. */
  fileName?: string;
}

export const CONTENT_BOXES = [
  { id: 'box-benefits', title: 'Benefits' },
  { id: 'box-safety', title: 'Health and safety' },
  { id: 'box-company', title: 'Around the company' },
  { id: 'box-policies', title: 'Policies' },
];

/**
 * Counts workdays, so the date in the text doesn't fall on a weekend or company holiday. Ten
 * workdays are two weeks if no holiday lies between.
 */
const inWorkdays = (count: number) => dayInWords(addWorkdays(today(), count));

const SAFETY_TOPICS = [
  'Lifting',
  'Ladders',
  'Wet floors',
  'Hearing',
  'Knives and blades',
  'Forklift lanes',
  'Heat',
  'Gloves',
];

/**
 * Not sorted by age: the weekly series at the end starts at 10 days, after a post that is 45 days
 * old. Code that needs the newest first has to sort.
 */
export const NEWS_POSTS: NewsPost[] = [
  {
    boxId: 'box-benefits',
    title: 'Benefits enrolment opens soon',
    daysAgo: 1,
    hasThumbnail: true,
    text: `<p>From <strong>${inWorkdays(10)}</strong> you have three weeks to choose your plans for the coming year.</p>
      <h2>What is new</h2>
      <ul><li>Dental cover now includes braces for children.</li><li>Counselling is free for up to eight sessions.</li></ul>
      <p>See them side by side in the <a href="{files}/Plan%20comparison.pdf">plan comparison</a>.</p>`,
  },
  {
    boxId: 'box-company',
    title: 'The roof garden is open',
    daysAgo: 2,
    hasThumbnail: true,
    text: `<p>After a season of digging, there is a quiet place for your break. Take the west stairs to the top.</p>
      <p><img src="{files}/View%20of%20the%20hills.svg" alt="The hills as seen from the roof"></p>
      <p>The beds are looked after by volunteers. <a href="mailto:garden@company.example">Write to them</a> to join in.</p>`,
  },
  {
    boxId: 'box-safety',
    title: 'First aid refresher',
    daysAgo: 4,
    hasThumbnail: 'elsewhere',
    text: `<p>Book a place in one of the six courses with your manager before ${inWorkdays(15)}. A course takes three hours, which count as working time.</p>`,
  },
  {
    boxId: 'box-policies',
    title: 'Employee handbook',
    daysAgo: 6,
    fileName: 'Employee handbook.pdf',
    text: '<p>The new edition. The chapters on time off and on swapping shifts have changed.</p>',
  },
  {
    boxId: 'box-company',
    title: 'Opening hours over the holidays',
    daysAgo: 9,
    hasThumbnail: true,
    text: '<p>We close on every company holiday. Shifts on the days around them can be swapped as usual.</p>',
  },
  {
    boxId: 'box-benefits',
    title: 'Saving for retirement in five minutes',
    daysAgo: 20,
    hasThumbnail: true,
    text: '<p>The company adds to what you put aside. You can change your contribution at any time under Pay.</p>',
  },
  { boxId: 'box-policies', title: 'Travel and expenses', daysAgo: 45, fileName: 'Travel and expenses.pdf', text: '' },
  ...Array.from({ length: 24 }, (_, week): NewsPost => {
    // The eight topics repeat over 24 weeks. Week 0 is "Safety minute 24: Lifting", 10 days old;
    // week 23 is "Safety minute 1: Gloves", 10 + 23 * 7 = 171 days old.
    const topic = SAFETY_TOPICS[week % SAFETY_TOPICS.length]!;
    return {
      boxId: 'box-safety',
      title: `Safety minute ${24 - week}: ${topic}`,
      daysAgo: 10 + week * 7,
      hasThumbnail: true,
      text: `<p>This week’s topic is ${topic.toLowerCase()}. Go through it with your team at the start of a shift, and report every near miss.</p>`,
    };
  }),
];
