import { draftOf, giveBack, keepDraft } from './drafts';

test('what comes back stands before what is being written, also when that begins like something that came back earlier', async () => {
  await giveBack('u1', 'chat', 'Merhaba');
  await giveBack('u1', 'chat', 'Orada mısın?');
  expect(draftOf('u1', 'chat')).toBe('Merhaba Orada mısın?');
  // Sent after all.
  keepDraft('u1', 'chat', '');
  keepDraft('u1', 'chat', 'Merhaba Orada mısın? dedim');
  await giveBack('u1', 'chat', 'Duymadın mı?');
  expect(draftOf('u1', 'chat')).toBe('Duymadın mı? Merhaba Orada mısın? dedim');
});
