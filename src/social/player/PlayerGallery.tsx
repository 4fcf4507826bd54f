/*
 * Shows a player's photos and videos as a grid of square cells, three to a row, with a count in
 * the heading. galleryOf first decides which items are shown, and the grid numbers the cells in
 * that order. A tap reports only this number, so whoever opens the item must look it up in the
 * lists that galleryOf returns, not in the player's raw ones.
 */
import { useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { isPlaceholderAvatar } from '../../core/avatarAddress';
import type { User } from '../../core/store/records';
import { avatarSource } from '../../ui/avatarSource';
import { ScalePress } from '../../ui/Buttons';
import { useColumnWidth } from '../../ui/column';
import { colors } from '../../ui/theme';

/**
 * Twelve photos and five videos give nine and three cells, so the grid has at most twelve cells in
 * four rows.
 */
const MAX_PHOTOS = 9;
const MAX_VIDEOS = 3;
const GAP = 8;
/** Sum of the page's left and right margins. */
const PAGE_MARGINS = 40;

/** Returns the photos and videos that the profile shows. Without photos, the avatar takes their place. */
export function galleryOf({ photos, avatarUrl, videos = [] }: User): { photos: string[]; videos: string[] } {
  // The avatar is only a substitute and never joins the player's own photos. If it is empty too,
  // the filter below removes it, photos stays empty and the text for a gallery without photos
  // appears.
  const own = photos.length > 0 ? photos : [avatarUrl];
  // Empty addresses are removed before the limit is applied. In the other order, they would use up
  // places that later items could fill.
  return { photos: own.filter(Boolean).slice(0, MAX_PHOTOS), videos: videos.filter(Boolean).slice(0, MAX_VIDEOS) };
}

interface PlayerGalleryProps {
  player: User;
  /**
   * Affects only the count in the heading, which stays blank until then so that it doesn't show a
   * number that changes. The cells are drawn at once from what is known.
   */
  isFullyLoaded: boolean;
  /** Called with the item's index in the gallery, which has the photos first and then the videos. */
  onOpen: (index: number) => void;
}

export function PlayerGallery({ player, isFullyLoaded, onOpen }: PlayerGalleryProps) {
  // A first estimate, so that the cells have a size before the layout is measured: a column of 390
  // gives 350. After that, onLayout sets the real width, also when it changes later.
  const [width, setWidth] = useState(useColumnWidth() - PAGE_MARGINS);
  const { photos, videos } = galleryOf(player);
  // Rounded down so that three cells and two gaps fit. A width of 350 gives 111, and 3 * 111 + 16
  // = 349. Rounding up to 112 would need 352 and wrap the third cell.
  const side = Math.floor((width - 2 * GAP) / 3);
  const cell = { width: side, height: side };
  // A placeholder avatar still gets a cell but doesn't count as a photo.
  const photoCount = photos.filter((photo) => !isPlaceholderAvatar(photo)).length;
  // Parts with a count of zero become false and drop out, so four photos and no video give "4
  // fotoğraf" without a separator.
  const count = [photoCount > 0 && `${photoCount} fotoğraf`, videos.length > 0 && `${videos.length} video`].filter(
    Boolean,
  );
  return (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      <View style={styles.head}>
        <Text accessibilityRole="header" style={styles.title}>
          Galeri
        </Text>
        <Text style={styles.count}>{isFullyLoaded ? count.join(' · ') : ''}</Text>
      </View>
      <View style={styles.grid}>
        {photos.map((uri, index) => (
          <ScalePress
            key={`${index}-${uri}`}
            accessibilityLabel={`${index + 1}. fotoğrafı büyüt`}
            onPress={() => onOpen(index)}
            style={[styles.cell, cell]}
          >
            <Image source={avatarSource(uri, player.gender)} resizeMethod="resize" style={cell} />
          </ScalePress>
        ))}
        {videos.map((uri, index) => (
          <ScalePress
            key={`${index}-${uri}`}
            accessibilityLabel={`${index + 1}. videoyu oynat`}
            onPress={() => onOpen(photos.length + index)}
            style={[styles.cell, styles.video, cell]}
          >
            {player.avatarUrl ? (
              <Image
                source={avatarSource(player.avatarUrl, player.gender)}
                blurRadius={6}
                resizeMethod="resize"
                style={[styles.poster, cell]}
              />
            ) : null}
            <View style={styles.disc}>
              <Text style={styles.play}>▶</Text>
            </View>
            <Text style={styles.label}>Video</Text>
          </ScalePress>
        ))}
      </View>
      {photos.length === 0 ? <Text style={styles.none}>Henüz fotoğraf paylaşılmamış.</Text> : null}
    </View>
  );
}

/**
 * A video has no preview picture here. The blurred avatar lies behind the play disc, paler so that
 * the dark cell shows through, and without an avatar the plain dark cell remains.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between', marginBottom: 10 },
  title: { color: colors.text, fontSize: 17, lineHeight: 23, fontWeight: '800' },
  count: { color: colors.textMuted, fontSize: 12.5, lineHeight: 17 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: GAP },
  cell: { overflow: 'hidden', borderWidth: 0, borderRadius: 12, backgroundColor: '#E4EAF4' },
  video: { alignItems: 'center', justifyContent: 'center', backgroundColor: colors.primaryDark },
  poster: { position: 'absolute', opacity: 0.55 },
  disc: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    paddingLeft: 3,
    borderRadius: 18,
    backgroundColor: '#FFFFFF',
  },
  play: { color: colors.primaryDark, fontSize: 14, lineHeight: 18 },
  label: { position: 'absolute', left: 8, bottom: 6, color: '#FFFFFF', fontSize: 11, fontWeight: '700' },
  none: { color: colors.textMuted, fontSize: 13.5, lineHeight: 19 },
});
