/*
 * Builds small HTML pages for the agreements and for shared profiles, and serves them without any
 * script or template file. The fixed pages are put together once when the module loads, and
 * `pageOf` turns them into HTML at each request. Profile pages take the same path, but are created
 * from the account at that moment. Text is inserted as it stands, so anything a player can choose
 * has to pass through `escapeHtml` first.
 */
import type { FastifyInstance, FastifyReply } from 'fastify';
import { type LegalDocumentName, legalDocument } from '../src/settings/legalDocuments';
import type { Service } from './service';

interface Page {
  title: string;
  /**
   * One paragraph each, as HTML: the profile page puts a link in here. An empty list leaves just
   * the title and the links, as on the page `yasal`.
   */
  lines: string[];
}

/** Returns the page for an agreement that is also built into the app. */
function builtInPage(name: LegalDocumentName): Page {
  const { title, body } = legalDocument(name);
  // Blank lines between paragraphs would become empty `<p>` elements, so 'A\n\nB' gives just 'A'
  // and 'B'.
  return { title, lines: body.split('\n').filter(Boolean) };
}

/** Operators who run the game for others have to put in their own name and their lawyer's texts. */
const PAGES: Record<string, Page> = {
  'kullanim-sartlari': builtInPage('terms'),
  'topluluk-kurallari': {
    title: 'Topluluk Kuralları',
    lines: [
      'Masada herkes misafirdir: saygılı konuş, kaybedene yüklenme, kazananı kutla.',
      'Hakaret, tehdit, taciz, müstehcen içerik ve başkasının kişisel bilgilerini paylaşmak yasaktır.',
      'Anlaşarak oynamak, aynı masada birden çok hesap kullanmak ve bilerek oyunu bekletmek hiledir.',
      'Rahatsız eden birini profilinden engelleyebilir ve şikayet edebilirsin. Şikayetin karşı tarafa bildirilmez.',
    ],
  },
  gizlilik: builtInPage('privacy'),
  kvkk: {
    title: 'KVKK Aydınlatma Metni',
    lines: [
      '6698 sayılı Kişisel Verilerin Korunması Kanunu uyarınca, hesabını açmak, oyunu yürütmek ve oyuncuları korumak için gereken kişisel verilerin işlenir.',
      'Hangi verilerinin işlendiğini öğrenme, düzeltilmesini ve silinmesini isteme, işlenmesine itiraz etme hakkın vardır.',
      'Başvurunu uygulamadaki Destek bölümünden yapabilirsin.',
    ],
  },
  'cocuk-guvenligi': {
    title: 'Çocuk Güvenliği',
    lines: [
      'Pavra Okey 18 yaşından küçüklere kapalıdır. Yaşı küçük olan giriş yapamaz.',
      'Çocukların cinsel istismarına ilişkin hiçbir içeriğe ve davranışa izin verilmez. Böyle bir hesap hemen kapatılır ve yetkililere bildirilir.',
      'Şüphelendiğin bir durumu profildeki “Şikayet et” düğmesiyle ya da Destek bölümünden bildir. Acil bir tehlikede 112’yi ara.',
    ],
  },
  'satin-alma-kosullari': {
    title: 'Satın Alma Koşulları',
    lines: [
      'Çip ve VIP üyelik, uygulama mağazası üzerinden ve orada gösterilen fiyatla satılır.',
      'Satın aldığın çip hesabına anında geçer. Dijital içerik anında teslim edildiği için cayma hakkı yoktur.',
      'Çipler yalnızca oyun içinde geçerlidir, paraya çevrilemez.',
      'Ödediğin hâlde hesabına geçmeyen bir alışverişi Destek bölümünden bildir.',
    ],
  },
  'veri-silme': {
    title: 'Hesap ve Veri Silme',
    lines: [
      'Hesabını uygulamada Ayarlar > Hesabımı sil adımından silebilirsin. Uygulamayı kaldırdıysan yeniden kurup aynı hesapla giriş yapman yeter.',
      'Hesabın hemen kapanır ve kimse seni göremez. Profilin, fotoğrafların, takip listelerin, mesajların, çiplerin ve VIP üyeliğin en geç 30 gün içinde kalıcı olarak silinir ve geri getirilemez.',
      'Satın alma kayıtları yasal süre boyunca kimliğinden ayrılarak saklanır.',
    ],
  },
  yasal: { title: 'Sözleşmeler', lines: [] },
};

/**
 * `overflow-wrap` breaks long words without spaces, such as a player's name in the heading, so
 * that they don't widen the page on a phone.
 */
const STYLE =
  'body{max-width:40rem;margin:0 auto;padding:1.5rem;font:1rem/1.6 system-ui,sans-serif;color:#1b2a4a;overflow-wrap:anywhere}a{color:#b93a2b}';

function pageOf({ title, lines }: Page): string {
  const text = lines.map((line) => `<p>${line}</p>`).join('');
  // Every page lists all agreements, including itself. The addresses start at the root, so they
  // work from `/kvkk`, `/kvkk/` and `/profile.html` alike.
  const links = Object.entries(PAGES).map(([name, page]) => `<li><a href="/${name}/">${page.title}</a></li>`);
  return `<!doctype html><html lang="tr"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title} · Pavra Okey</title><style>${STYLE}</style><h1>${title}</h1>${text}<ul>${links.join('')}</ul></html>`;
}

/**
 * Replaces everything in a single pass, so the `&` of an inserted code isn't escaped again: 'A&B'
 * becomes 'A&#38;B'.
 */
const escapeHtml = (text: string) => text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

/**
 * Serves the pages that the app's links open in the browser. Without these routes, the links would open the web build
 * of the app, if there is one.
 */
export function legalAndProfilePageRoutes(app: FastifyInstance, { state }: Service) {
  // Fastify would send a string as plain text if the type weren't set.
  const show = (reply: FastifyReply, page: Page) => reply.type('text/html; charset=utf-8').send(pageOf(page));
  for (const [name, page] of Object.entries(PAGES)) {
    // Fastify by default treats an address with a slash at the end as a different route, so both
    // are registered.
    for (const address of [`/${name}`, `/${name}/`]) app.get(address, (_request, reply) => show(reply, page));
  }

  /** The page that the link to a shared profile opens. */
  app.get('/profile.html', (request, reply) => {
    // The type is only assumed: without `u` in the address, no account is found and the 404 page
    // below is the answer.
    const player = state.accounts.get((request.query as { u: string }).u);
    // A deleted account can still be in the state, so finding one isn't enough. Both cases get the
    // same answer.
    if (!player || player.deleted) {
      return show(reply.code(404), { title: 'Profil bulunamadı', lines: ['Bu oyuncu artık Pavra Okey’de değil.'] });
    }
    const invitation = 'Pavra Okey’de oynuyor. Sen de katıl: <a href="/">Oyunu aç</a>';
    // `pageOf` uses the title in both `<title>` and `<h1>`, so the name is escaped once here for
    // both.
    return show(reply, { title: escapeHtml(player.name), lines: [invitation] });
  });
}
