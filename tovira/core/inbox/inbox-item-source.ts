/** Sources whose inbox items have detail pages of their own. */
export enum InboxItemSource {
  CommunityBroadcast = 'community.broadcast',
  UnifiedInbox = 'unified.inbox',
}
