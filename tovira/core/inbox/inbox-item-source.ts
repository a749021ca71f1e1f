/** Sources of inbox items that have pages of their own. */
export enum InboxItemSource {
  CommunityBroadcast = 'community.broadcast',
  UnifiedInbox = 'unified.inbox',
}
