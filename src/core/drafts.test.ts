import { addToDraft, draftOf, keepDraft } from './drafts';

test('puts a returned message before what is being typed, even if that begins like a message returned earlier', async () => {
  await addToDraft('u1', 'chat', 'Merhaba');
  await addToDraft('u1', 'chat', 'Orada mısın?');
  expect(draftOf('u1', 'chat')).toBe('Merhaba Orada mısın?');
  // The player sends the returned text, and then types something that begins with the same words.
  keepDraft('u1', 'chat', '');
  keepDraft('u1', 'chat', 'Merhaba Orada mısın? dedim');
  await addToDraft('u1', 'chat', 'Duymadın mı?');
  expect(draftOf('u1', 'chat')).toBe('Duymadın mı? Merhaba Orada mısın? dedim');
});
