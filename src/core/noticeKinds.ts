import { own } from './lookup';

type Subject = 'chat' | 'caller' | 'table' | 'player' | 'app';

/** What players are told of, and what such a notice is about: its `refId` names that, and there it leads. */
const SUBJECTS = {
  message: 'chat',
  gift: 'chat',
  call: 'caller',
  table_invite: 'table',
  follow: 'player',
  profile_view: 'player',
  same_answer: 'player',
  // These name a `screen` instead.
  photo: 'app',
  task: 'app',
} as const satisfies Record<string, Subject>;

export type NoticeKind = keyof typeof SUBJECTS;

/** Nothing for a kind that only a newer service knows. */
export const subjectOf = (kind = ''): Subject | undefined => own<Subject>(SUBJECTS, kind);
