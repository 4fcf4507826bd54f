import { ownPropertyOf } from './lookup';
import type { TabName } from './routes';

type Subject = 'chat' | 'caller' | 'table' | 'player' | 'app';

/**
 * What the `refId` of each kind of notice refers to. `start/openNotice.ts` uses this to decide what a notice opens. It
 * recognizes chats by their ids, whatever the kind.
 */
const SUBJECTS = {
  message: 'chat',
  gift: 'chat',
  call: 'caller',
  table_invite: 'table',
  follow: 'player',
  profile_view: 'player',
  same_answer: 'player',
  // These have a `screen` instead.
  photo: 'app',
  task: 'app',
} as const satisfies Record<string, Subject>;

export type NoticeKind = keyof typeof SUBJECTS;

/**
 * Screens that a notice can open by name, besides the tabs. Push messages come from outside, so no other screen is
 * allowed.
 */
export const ALLOWED_NOTICE_TARGET_SCREENS = [
  'Shop',
  'DailyReward',
  'DailyTasks',
  'Support',
  'Settings',
  'ProfileEdit',
  'ProfileViewers',
] as const;

export type NoticeTargetScreen = TabName | (typeof ALLOWED_NOTICE_TARGET_SCREENS)[number];

/** Returns undefined if the kind is missing or unknown, for example because it comes from a newer service. */
export const noticeSubjectOf = (kind = ''): Subject | undefined => ownPropertyOf<Subject>(SUBJECTS, kind);
