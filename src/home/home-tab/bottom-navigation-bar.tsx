/*
 * Draws the row of tabs and reports a tap to its parent. It keeps no selection itself:
 * `currentIndex` comes in, `onSelectChanged` goes out, and the highlight moves when the parent
 * passes the new index back.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { Badge } from "@/base-ui/views/badge";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

export interface BottomNavigationBarItem {
  /**
   * Serves as the React key and the test key too, so two tabs must not have the same title.
   */
  title: string;
  icon: ReactNode;
  activeIcon: ReactNode;
  /** a count, 0 for none, "" for a dot */
  badge?: number | string | undefined;
}

interface Props {
  items: readonly BottomNavigationBarItem[];
  /**
   * A position in `items`, counted from 0, and not an id.
   */
  currentIndex: number;
  onSelectChanged: (index: number) => void;
}

/** The position of the badge. Numbers are larger than dots, and must not reach above the bar. */
const badgePlace = (badge: number | string | undefined) =>
  badge === "" ? { top: Sizes.dp7, right: -Sizes.dp7 } : { top: Sizes.dp4, right: -Sizes.dp3 };

export class BottomNavigationBar extends BaseComponent<Props> {
  /** Selects a tab as if the user had tapped it. */
  setCurrentIndex(index: number): void {
    // A tap on the current tab ends here, so the parent hears of real changes only.
    if (index !== this.props.currentIndex) this.props.onSelectChanged(index);
  }

  /**
   * A badge of 0 is turned into undefined, whereas "" is passed on and stands for the dot. With
   * `currentIndex` 1, the second item gets its `activeIcon` and the main colour.
   */
  override render(): ReactNode {
    const { items, currentIndex } = this.props;
    return (
      <View style={{ flexDirection: "row", height: Sizes.dp52, backgroundColor: Colors.white, ...KIVStyles.topLine }}>
        {items.map(({ title, icon, activeIcon, badge }, index) => {
          const isCurrent = index === currentIndex;
          return (
            <KivView
              key={title}
              airTestKey={title}
              continuousClick
              onClick={() => this.setCurrentIndex(index)}
              style={{ ...KIVStyles.centerChild, flex: 1, gap: Sizes.dp2 }}
            >
              <Badge value={badge === 0 ? undefined : badge} position={badgePlace(badge)}>
                {isCurrent ? activeIcon : icon}
              </Badge>
              <KivText style={[TextStyles.t11NT6, isCurrent && { color: Colors.mainColor }]}>{title}</KivText>
            </KivView>
          );
        })}
      </View>
    );
  }
}
