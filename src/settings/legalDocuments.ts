/** One of the two agreements that are built into the app. The service's website shows the same ones. */
export interface LegalDocument {
  /**
   * The heading of the agreement, in Turkish. The body doesn't repeat it but starts with the line
   * about the last update, so a page that shows the body alone wouldn't say which agreement it is.
   */
  title: string;
  /**
   * The whole agreement as one plain string without markup. Its structure consists of line breaks:
   * a blank line separates sections, a numbered line in capitals opens each one, and most clauses
   * take a line of their own. Whatever displays it has to keep the line breaks, or headings and
   * clauses run together.
   */
  body: string;
}

/**
 * The names that stand for the two agreements. `legalDocument` doesn't demand this type: it takes
 * any string or undefined, and whatever isn't exactly "privacy" gets the terms. A misspelt or
 * missing name therefore shows the terms instead of failing. For the same reason, a third name
 * added here would compile and still return the terms until that function has a branch for it.
 */
export type LegalDocumentName = 'terms' | 'privacy';

/**
 * The first line of both agreements. Because they share it, changing the date for one changes it
 * for the other too, even if that one's wording stayed the same. It is plain text written by hand:
 * nothing in this module derives it from the wording or compares it with an earlier date, so it
 * has to be edited together with the agreements.
 */
const UPDATED = 'Son güncelleme: 30 Aralık 2026';

/**
 * A function, because the address isn't known here. A non-empty address follows the date on the
 * first line, after " · ". With an empty one, `&&` yields the empty string, so the separator
 * disappears as well and the line ends with the date. Everything up to the closing backtick is
 * shown as it stands: indenting a clause to suit the code would indent it for the player, and a
 * backtick in the text would end the string. Clauses 1.5, 8.2 and 12.1 refer to entries of the
 * settings menu by name, so renaming those affects this text.
 */
const terms = (address: string) => `${UPDATED}${address && ` · ${address}`}

Pavra Okey'i kullanarak aşağıdaki şartları kabul etmiş olursun. Kabul etmiyorsan lütfen uygulamayı kullanma.

1. TARAFLAR VE TANIMLAR
1.1. İşletmeci: Pavra Okey uygulamasını ve hizmetini sunan taraftır.
1.2. Kullanıcı: Google ya da Facebook hesabıyla veya misafir olarak giriş yapan kişidir.
1.3. Çip: Yalnızca uygulama içinde geçerli sanal birimdir. Para değildir; paraya çevrilemez ve iade edilmez.
1.4. Masa ve oyun: Oyuncuların birbirleriyle ya da botlarla oynadığı oyun alanıdır.
1.5. Destek: Ayarlar bölümündeki resmî yazışma kanalıdır. Başka hesaplardan ya da kanallardan gelen “destek” mesajlarına güvenme.

2. KATILIM VE HESAP
2.1. Uygulama yalnızca 18 yaşını doldurmuş kişiler içindir.
2.2. Bağladığın Google ya da Facebook hesabının güvenliğinden ve hesabınla yapılan işlemlerden sen sorumlusun.
2.3. Misafir hesabı yalnızca açıldığı telefonda yaşar; satın alma yapamaz, ücretli hediye gönderemez ve başka oyunculara yazamaz. Google ya da Facebook'a bağlarsan ilerlemen korunur.
2.4. Bir kişi makul sayıda hesap kullanabilir; bot hesap ve sahte hesap açılamaz.
2.5. Hesap devredilemez, satılamaz ve kiralanamaz.

3. HİZMETİN NİTELİĞİ
3.1. Pavra Okey eğlence ve sosyal oyun içindir. Gerçek parayla bahis oynanmaz, para ödülü verilmez.
3.2. Oyun sonuçları, eşleşmeler, boş yerlerin botlarla doldurulması ve gecikmeler değişebilir.
3.3. Özellikler zamanla değişebilir, eklenebilir ya da kapatılabilir.
3.4. Aramalar belirli bir seviyeye ya da VIP üyeliğe bağlı olabilir. Ücretli aramada dakika başına çipi arayan öder.
3.5. Rütbe (BRONZ'dan EFSANE'ye) yükselebilir de düşebilir de; seviye yalnızca yükselir.

4. ÇİP, SATIN ALMA VE ÜYELİK
4.1. Çip yalnızca uygulama içinde kullanılır. Özel mesaj, fotoğraf, hediye, arama ve masada konuşma çip harcayabilir; ücreti uygulamada gösterilir. Hatalı yüklenen ya da kesilen çip düzeltilebilir.
4.2. Satın almalar ve üyelikler uygulama mağazasının koşullarına bağlıdır; ödemeyi mağaza alır. VIP üyelik tek ödemeyle belirli bir süre için alınır ve kendiliğinden yenilenmez.
4.3. Promosyon, günlük ödül ve görev çipleri kötüye kullanımda geri alınabilir.
4.4. Başlamış bir oyundan ayrılırsan masaya koyduğun çipi kaybedersin ve ceza kesilebilir; tutarı ayrılmadan önce gösterilir.

5. KULLANIM KURALLARI
5.1. Hile yapmak, anlaşmalı oynamak, açıktan yararlanmak ve otomatik oynatma araçları yasaktır.
5.2. Hakaret, tehdit, taciz, nefret söylemi ve başkasının kişisel bilgilerini paylaşmak yasaktır. Bu kural yazışmalarda, fotoğraflarda, aramalarda ve masadaki sesli sohbette de geçerlidir.
5.3. Çocukların cinsel istismarına ilişkin içeriğe hiçbir şekilde izin verilmez; hesap kapatılır ve yetkililere bildirilir.
5.4. Masada adil oyna: oyunu bilerek bekletme ve başkalarının oyununu bozma.
5.5. Engelleme ve şikâyet araçlarını kötüye kullanmak da kural ihlalidir.

6. İÇERİK VE FİKRÎ HAKLAR
6.1. Uygulama, görselleri, sesleri ve yazılımı işletmeciye ya da lisans verenlere aittir.
6.2. Yüklediğin fotoğraflar senindir. Onları uygulamada göstermemiz için bize bedelsiz, yalnızca bununla sınırlı bir kullanım izni verirsin; fotoğrafı silince bu izin biter.
6.3. Profil ve galeri fotoğrafları onaylandıktan sonra herkese görünür. Yalnızca sana ait olan ya da kullanma hakkın bulunan fotoğrafları yükle. Hukuka ya da kurallara aykırı içerik kaldırılır.

7. MESAJLAŞMA VE DESTEK
7.1. Mesajlar, iletilmeleri ve şikâyetlerin incelenebilmesi için sınırlı bir süre saklanır. Aramalar ve masadaki sesli sohbet kaydedilmez.
7.2. Destek talepleri yönetim panelinden yanıtlanır; bağlayıcı bir yanıt süresi yoktur.
7.3. Suç şüphesinde yetkili makamlara başvurabiliriz.

8. ASKIYA ALMA VE SONA ERME
8.1. Kurallara uyulmazsa uyarı, geçici ya da kalıcı engel, hesap kapatma veya çip düzeltmesi uygulanabilir.
8.2. Hesabını istediğin zaman Ayarlar > Hesabımı sil adımından kapatabilirsin. Destek'e yazarak ya da veri silme sayfasından da talep edebilirsin.
8.3. Silinen hesap geri getirilemez; çipler, VIP üyelik, seviye ve ilerleme kaybolur. Kullanılmamış çip ve üyelik için, yasal hakların dışında, iade yapılmaz.

9. SORUMLULUĞUN SINIRI
9.1. Hizmet olduğu gibi sunulur. Yasanın izin verdiği ölçüde kesintilerden, veri kaybından ve dolaylı zararlardan sorumlu değiliz; tüketici olarak yasal hakların saklıdır.

10. UYGULANACAK HUKUK VE UYUŞMAZLIKLAR
10.1. Türk hukuku uygulanır ve İstanbul mahkemeleri yetkilidir. Tüketiciler kendi yerlerindeki tüketici hakem heyetlerine ve mahkemelerine de başvurabilir.

11. DEĞİŞİKLİKLER
11.1. Bu şartlar güncellenebilir. Önemli değişikliklerde onayın uygulamada yeniden istenir.

12. İLETİŞİM
12.1. Ayarlar > Destek adımından ya da internet sitemizden bize ulaşabilirsin.

Pavra Okey'i kullandığın için teşekkürler, iyi oyunlar.`;

/**
 * A constant, because this text contains no address. It is built when the module loads and so has
 * to stay below `UPDATED`; placed above it, the module would throw on import, whereas `terms`
 * reads the date when called. Many clauses describe how the app behaves, such as which data it
 * collects (section 2), that it has no ads or third-party analytics (5.3) and that deleted
 * accounts are erased within 30 days (6.1). A change to that behaviour makes the text untrue. The
 * age limit of 18 also appears in clause 2.1 of the terms, so both have to agree.
 */
const PRIVACY = `${UPDATED}

Bu metin, 6698 sayılı Kişisel Verilerin Korunması Kanunu (KVKK) kapsamında aydınlatma metnidir.

1. VERİ SORUMLUSU
Veri sorumlusu Pavra Okey'in işletmecisidir. Ayarlar > Destek adımından ulaşabilirsin.

2. İŞLENEN VERİLER
2.1. Kimlik ve iletişim: adın, doğum tarihin, cinsiyetin; bağladıysan Google ya da Facebook hesabının kimliği ve e-postası.
2.2. Profil: fotoğrafların, ilin, hakkında yazın, takip ettiklerin, takipçilerin ve profiline bakanlar.
2.3. Hesap ve güvenlik: oturum anahtarları, kurulum numarası, cihaz modeli, uygulama sürümü, hata ve sunucu kayıtları. İlini sen seçersin; konumun okunmaz.
2.4. Oyun ve ekonomi: masaların, maç sonuçların, çip bakiyen ve hareketleri, satın alma makbuzu numaraları. Kart bilgin bize ulaşmaz.
2.5. İletişim: özel mesajların, masa sohbeti, destek yazışmaların, engelleme ve şikâyet kayıtları. Arama ve masa sesinin yalnızca kimlerle, ne zaman ve ne kadar sürdüğü tutulur; ses ve görüntü kaydedilmez.
2.6. Kullanım: açık özellikler; ses, titreşim, dil ve gizlilik tercihlerin; bildirimlerin durumu.
2.7. Özel nitelikli kişisel veri bilerek toplanmaz.

3. TOPLAMA YÖNTEMİ
Veriler, uygulamaya yazdıkların ve yaptıklarınla, giriş yaptığın hesaptan ve cihazından elektronik olarak toplanır.

4. AMAÇLAR VE HUKUKİ SEBEPLER
4.1. Hesabını açmak, oyunu ve mesajları yürütmek: sözleşmenin ifası (KVKK m. 5/2-c).
4.2. Yaş kontrolü, satın alma kayıtları ve yetkili makamların talepleri: hukuki yükümlülük (m. 5/2-ç).
4.3. Hileyi ve tacizi önlemek, hataları gidermek: meşru menfaat (m. 5/2-f).
4.4. Bildirim, mikrofon ve kamera: telefonunda verdiğin izin. İzni istediğin zaman geri alabilirsin.

5. AKTARIM
5.1. Barındırma, bildirim, giriş, sesli ve görüntülü görüşme hizmeti verenlere yalnızca işin gerektirdiği kadar veri aktarılır.
5.2. Ödemeyi uygulama mağazası yürütür; bize yalnızca makbuz numarası gelir.
5.3. Uygulamada reklam ve üçüncü taraf analiz aracı yoktur; kullanım ve hata kayıtları kendi sunucumuza gelir.
5.4. Yurt dışına aktarımda KVKK m. 9'daki güvenceler uygulanır. Verilerin satılmaz.

6. SAKLAMA SÜRELERİ
6.1. Hesap verilerin hesabın açık kaldıkça saklanır. Hesabını silince profilin hemen kapanır, verilerin en geç 30 gün içinde kalıcı olarak silinir.
6.2. Satın alma kayıtları yasal süre boyunca kimliğinden ayrılarak saklanır.
6.3. Güvenlik kayıtları genellikle 6 ila 24 ay tutulur.

7. GÜVENLİK
Bağlantılar şifrelenir, oturum anahtarın telefonunda şifreli saklanır, verilere yalnızca yetkili kişiler erişir.

8. ÇOCUKLAR
Hizmet 18 yaşından küçüklere kapalıdır. Doğum tarihi 18 yaşın altını gösterirse giriş engellenir.

9. HAKLARIN
KVKK m. 11 uyarınca verilerini öğrenme, düzeltme, silme ve işlenmesine itiraz etme hakkın vardır. Başvurunu Ayarlar > Destek adımından yaparsın.

10. ÇEREZLER VE CİHAZ KİMLİKLERİ
Uygulama çerez ve reklam kimliği kullanmaz. Oturumun, tercihlerin ve rastgele üretilen kurulum numarası telefonunda saklanır.

11. PROFİL GİZLİLİĞİ
Ayarlar > Gizlilik bölümünden yaşını ve çevrimiçi olduğunu gizleyebilirsin. Bu seçenekler görünürlüğü azaltır, seni tamamen gizlemez: adın, fotoğrafın ve oturduğun masalar görünür. Birinin profiline bakarsan o kişi bunu görebilir.

12. DEĞİŞİKLİKLER
Bu metin güncellenebilir; güncel hâli uygulamada ve internet sitemizdedir.

13. İLETİŞİM
Soruların için Ayarlar > Destek adımını kullan.

Gizliliğine önem veriyoruz.`;

/**
 * Returns an agreement: the privacy policy for "privacy", the terms for any other name. The terms mention
 * `termsAddress`, where the website shows them.
 */
export const legalDocument = (name: string | undefined, termsAddress = ''): LegalDocument =>
  name === 'privacy'
    ? { title: 'Gizlilik Politikası', body: PRIVACY }
    : { title: 'Kullanım Şartları', body: terms(termsAddress) };
