/*
 * Draws the areas of the home page in two forms: a grid of rows with icon and title, and a
 * coloured bar of larger buttons. Both take the same items and hand the tapped one to onOpen, so
 * opening an area is left to the owner. The number on a button comes from the item's own stream
 * through Count, apart from the list of items. Both draw nothing for an empty list.
 */
import { host, View } from "@host";
import { type ReactNode, useState } from "react";
import type { BehaviorSubject } from "rxjs";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { StreamBuilder } from "@/base-ui/host-views/stream-builder";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { BadgeMark } from "@/base-ui/views/badge";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** An area on the home page with its number of open tasks. */
export interface GridModule {
  /**
   * The id is used as the React key, so it must be unique within one list.
   */
  readonly params: { readonly id: number; readonly title: string; readonly iconName: PictureName };
  readonly newMessageCount: BehaviorSubject<number>;
}

/**
 * Generic so that onOpen receives the owner's own item type and not just the part described by
 * GridModule.
 */
interface Props<Item extends GridModule> {
  items: readonly Item[];
  onOpen: (item: Item) => void;
}

/**
 * Shared by the grid and the bar, so that their margins and corners stay alike.
 */
const cardStyle = { marginTop: Sizes.dp8, marginHorizontal: Sizes.dp8, borderRadius: Sizes.dp6 };
/** a screen wide enough for a third column */
const tabletWidth = pxToDp(500);

/**
 * A count of 0 is turned into undefined, so the badge gets no value instead of a zero.
 */
const Count = ({ item }: { item: GridModule }): ReactNode => (
  <StreamBuilder stream={item.newMessageCount} render={(count) => <BadgeMark value={count || undefined} />} />
);

/** The grid of areas with their numbers of open tasks. */
export function ModuleGrid<Item extends GridModule>({ items, onOpen }: Props<Item>): ReactNode {
  // The window width serves the first render only. After that, onLayout supplies the width the
  // grid really has, so the number of columns follows a change of layout.
  const [width, setWidth] = useState(host.window.width);
  // This has to stay below useState, because React needs the same hooks in each render, even when
  // the list turns from empty to filled.
  if (items.length === 0) return null;
  // A width of exactly tabletWidth already gives three columns. Five items then take two rows
  // instead of three.
  return (
    <View onLayout={({ layout }) => setWidth(layout.width)}>
      <GridView
        crossAxisCount={width >= tabletWidth ? 3 : 2}
        itemHeight={pxToDp(64)}
        style={{ ...cardStyle, paddingVertical: Sizes.dp6, backgroundColor: Colors.white }}
      >
        {items.map((item) => (
          <KivButton
            key={item.params.id}
            pressColor={Colors.buttonPressed}
            onClick={() => onOpen(item)}
            style={{
              ...KIVStyles.rowAlignCenter,
              flex: 1,
              justifyContent: "flex-start",
              gap: Sizes.dp12,
              padding: 0,
              paddingHorizontal: Sizes.dp12,
              borderRadius: 0,
            }}
          >
            <AssetImageView
              name={item.params.iconName}
              ignoreTheme={false}
              style={{ width: Sizes.dp36, height: Sizes.dp36 }}
            />
            <KivText style={[TextStyles.t16NT1, { flex: 1 }]} numberOfLines={1}>
              {item.params.title}
            </KivText>
            <Count item={item} />
          </KivButton>
        ))}
      </GridView>
    </View>
  );
}

/** Buttons for frequent tasks that don't need an area to be opened first. */
export function QuickOperations<Item extends GridModule>({ items, onOpen }: Props<Item>): ReactNode {
  // Without this, an empty bar would still take up its top margin.
  if (items.length === 0) return null;
  // The buttons share one row equally and don't wrap: four items get a quarter of the width each,
  // so this suits short lists.
  return (
    <View style={{ ...cardStyle, flexDirection: "row", overflow: "hidden", backgroundColor: Colors.mainColor }}>
      {items.map((item) => (
        <KivButton
          key={item.params.id}
          pressColor={Colors.mainColorPress}
          onClick={() => onOpen(item)}
          style={{ flex: 1, height: Sizes.dp80, gap: Sizes.dp6, padding: 0, borderRadius: 0 }}
        >
          <View>
            <AssetImageView
              name={item.params.iconName}
              ignoreTheme={false}
              style={{ width: Sizes.dp28, height: Sizes.dp28 }}
            />
            <View style={{ position: "absolute", left: "100%", top: -Sizes.dp4, marginLeft: -Sizes.dp8 }}>
              <Count item={item} />
            </View>
          </View>
          <KivText style={TextStyles.t14NW} numberOfLines={1}>
            {item.params.title}
          </KivText>
        </KivButton>
      ))}
    </View>
  );
}
