/*
 * Serves the news posts and content boxes, their pictures and files, and a search over them. The
 * posts are numbered and sorted once at loading; routes then pick from this list by id, box or
 * words. Posts leave through item(), which adds absolute addresses for the company at hand. Files
 * aren't stored: they are drawn or built when asked for. The routes are registered through one
 * wrapper that checks the reader's permission first.
 */
import type { FastifyReply, FastifyRequest } from 'fastify';
import { CONTENT_SEARCH_PATH, type ContentHit } from '@tovira/core/search/search-api';
import { CONTENT_BOXES, NEWS_POSTS, type NewsPost } from '@stand-ins/records/news';
import {
  NewsInfoDataType,
  NewsPath,
  type ContentBoxAnswer,
  type NewsInfoItem,
} from '@tovira/communication/news/news-api';
import { PICTURE_PATH, drawLandscape } from '../../content-delivery';
import { makePdf } from '../../pdf';
import { badRequest, forbidden, notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { foldText } from '../text';
import { mayReadNews } from './permissions';

const LATEST = 3;
/**
 * Ids follow the order in NEWS_POSTS, from 101, and are given before the sort. Inserting a post
 * there changes the ids of those after it. The result is newest first, which the latest posts and
 * the box pages rely on.
 */
const POSTS = NEWS_POSTS.map((post, index) => ({ ...post, contentId: 101 + index })).sort(
  (a, b) => a.daysAgo - b.daysAgo,
);

type Post = (typeof POSTS)[number];
type NewsRequest = FastifyRequest<{ Params: Record<string, string>; Querystring: Record<string, string | undefined> }>;

/**
 * Tags become spaces, not nothing, so that the words of neighbouring paragraphs don't run together
 * in the search.
 */
const plainText = ({ text }: NewsPost) => text.replace(/<[^>]+>/g, ' ').trim();

/**
 * Compares texts, so an id such as "0101" is not found.
 */
function postOf({ params }: NewsRequest): Post {
  const post = POSTS.find(({ contentId }) => String(contentId) === params['contentId']);
  if (!post) throw notFound('No such item.');
  return post;
}

/**
 * The encoded form of the file name lets it hold spaces and letters outside ASCII.
 */
function sendFile(reply: FastifyReply, name: string, type: string, content: Buffer | string) {
  return reply
    .type(type)
    .header('Content-Disposition', `attachment; filename*=UTF-8''${encodeURIComponent(name)}`)
    .send(content);
}

export const newsArea: MakeGatewayArea = ({ origin }) => {
  function item(post: Post, { company }: NewsRequest): NewsInfoItem {
    const { contentId, title, fileName, hasThumbnail } = post;
    // Includes the company's alias, so the same post has different addresses in different
    // companies.
    const address = (path: string) =>
      `${origin()}/gateway/${company.alias}${path.replace(':contentId', String(contentId))}`;
    // The post's text has "{files}/name", so the path goes in without its last segment. A
    // thumbnail marked "elsewhere" is fetched from outside the gateway; a falsy hasThumbnail is
    // passed on as it is.
    return {
      contentId,
      title,
      text: post.text.replaceAll('{files}', address(NewsPath.embeddedFile).replace('/:fileId', '')),
      thumbnailUrl:
        hasThumbnail === 'elsewhere'
          ? origin() + PICTURE_PATH.replace(':number', String(contentId))
          : hasThumbnail && address(NewsPath.thumbnail),
      dataType: fileName ? NewsInfoDataType.FILE : NewsInfoDataType.TEXT,
    };
  }

  // Pages start at 1: page 2 with a limit of 3 takes the items 3 to 5, and there are more if the
  // box holds over 6. Missing numbers arrive as NaN and get the 400.
  function boxPage(request: NewsRequest, boxId: string | undefined, page: number, limit: number): ContentBoxAnswer {
    const contentBox = CONTENT_BOXES.find(({ id }) => id === boxId);
    if (!contentBox) throw notFound('No such content box.');
    if (!(page >= 1 && limit >= 1)) throw badRequest('The page or its size is missing.');
    const posts = POSTS.filter(post => post.boxId === boxId);
    return {
      contentBox,
      items: posts.slice((page - 1) * limit, page * limit).map(post => item(post, request)),
      hasMore: posts.length > page * limit,
    };
  }

  return {
    routes(gateway) {
      // A route added straight to the gateway would skip this permission check.
      const get = (path: string, answer: (request: NewsRequest, reply: FastifyReply) => unknown) =>
        gateway.get(path, (request: NewsRequest, reply) => {
          if (!mayReadNews(request.user)) throw forbidden('News and information are not open to you.');
          return answer(request, reply);
        });

      get(NewsPath.latest, request => POSTS.slice(0, LATEST).map(post => item(post, request)));
      // The first page of each box. Without itemsPerBox, boxPage refuses the call.
      get(NewsPath.summary, request =>
        CONTENT_BOXES.map(({ id }) => boxPage(request, id, 1, Number(request.query['itemsPerBox']))),
      );
      get(NewsPath.contentBox, request =>
        boxPage(request, request.params['contentBoxId'], Number(request.query['page']), Number(request.query['limit'])),
      );
      get(NewsPath.item, request => item(postOf(request), request));
      get(NewsPath.thumbnail, (request, reply) =>
        reply.type('image/svg+xml').send(drawLandscape(postOf(request).contentId)),
      );

      get(NewsPath.attachment, async (request, reply) => {
        const { title, fileName } = postOf(request);
        if (!fileName) throw notFound('This item is no file.');
        const sections = [
          {
            heading: 'To whom this applies',
            paragraphs: [`Everybody who works for ${request.company.name}, from their first day.`],
          },
          {
            heading: 'Questions',
            paragraphs: ['Ask your manager, or send a request through HR Help.'],
            onNewPage: true,
          },
        ];
        return sendFile(
          reply,
          fileName,
          'application/pdf',
          await makePdf({ title, subtitle: request.company.name, sections }),
        );
      });

      get(NewsPath.embeddedFile, async (request, reply) => {
        const { text, contentId } = postOf(request);
        const name = request.params['fileId']!;
        // A file exists if the post links to it. The name is encoded again, as the router has
        // decoded it, and the closing quote keeps "plan" from matching "plan.pdf".
        if (!text.includes(`{files}/${encodeURIComponent(name)}"`)) throw notFound('The item has no such file.');
        // The offset gives a number other than the one the post's thumbnail uses: 141 for post
        // 101.
        if (name.endsWith('.svg')) return sendFile(reply, name, 'image/svg+xml', drawLandscape(contentId + 40));
        const table = {
          columns: ['Cover', 'Basic', 'Plus'],
          rows: [
            ['Doctor’s visits', '80%', '100%'],
            ['Dental', '50%', '80%'],
          ],
        };
        return sendFile(reply, name, 'application/pdf', await makePdf({ title: 'Plan comparison', sections: [table] }));
      });

      get(CONTENT_SEARCH_PATH, ({ query: { query = '', contentBoxId } }): ContentHit[] => {
        const words = foldText(query).split(/\s+/).filter(Boolean);
        // The length test matters: every() is true for an empty list, so a blank query would
        // otherwise match everything. Words may stand in any order and match inside longer words.
        const holds = (text: string) => words.length > 0 && words.every(word => foldText(text).includes(word));
        // A search within one box returns posts only.
        const boxes = contentBoxId ? [] : CONTENT_BOXES.filter(({ title }) => holds(title));
        // Without a box id, the post's own box is compared with itself, so posts from all boxes
        // pass. The words may be split between title and text.
        const posts = POSTS.filter(
          post => post.boxId === (contentBoxId ?? post.boxId) && holds(`${post.title} ${plainText(post)}`),
        );
        return [
          ...boxes.map((box): ContentHit => ({ ...box, type: 'CONTENTBOX' })),
          ...posts.map(({ contentId, title }): ContentHit => ({ id: String(contentId), type: 'ITEM', title })),
        ];
      });
    },
  };
};
