/*
 * Shows a scrolling list, a card with a collapsible part, a text that can be expanded, and the
 * dividers and footers that go with them. All data is fixed sample text. VisitRow and ItemRow draw
 * the rows, and VisitRow is exported for use outside this section.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { CardFooter } from "@/base-ui/list/card-footer";
import { GroupTitleHolder } from "@/base-ui/list/data-holder";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { DashedDividerLine } from "@/base-ui/mobile-ui/dashed-divider-line";
import { KivBasePanel } from "@/base-ui/panel/kiv-base-panel";
import { KivCardHeader } from "@/base-ui/panel/kiv-card-header";
import { KivCollapse } from "@/base-ui/panel/kiv-collapse";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { DividerLine, GradualChangeDividerLine, GroupDivider } from "@/base-ui/views/dividers";
import { KivMoreText, KivText } from "@/base-ui/views/kiv-text";
import { StatusPill } from "@/base-ui/views/status-mark";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { PageGround } from "./sample";

/**
 * Eight names are enough to make the list longer than its box, so that it scrolls. Each differs
 * from the others, so the rows can be told apart.
 */
const visits = ["赵云舒", "钱立群", "孙晓梅", "李长青", "周雨晴", "吴思齐", "郑佳宁", "王一诺"];

/**
 * Only the name varies; the other texts are the same in each row. The divider is placed
 * absolutely, so it takes no height, and starts at dp68: 16 of padding, 40 of avatar and 12 of
 * gap, which is where the name begins. Change one of these and the divider has to follow. The
 * avatar is round because its radius is half its width.
 */
export const VisitRow = ({ name }: { name: string }): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp68, paddingHorizontal: Sizes.dp16, gap: Sizes.dp12 }}>
    <AssetImageView
      name="user_avatar_female"
      ignoreTheme={false}
      style={{ width: Sizes.dp40, height: Sizes.dp40, borderRadius: Sizes.dp20 }}
    />
    <View style={{ flex: 1 }}>
      <KivText style={TextStyles.t16MT1}>{name}</KivText>
      <KivText style={TextStyles.t14NT3}>女，34岁，复诊</KivText>
    </View>
    <View style={{ alignItems: "flex-end", gap: Sizes.dp4 }}>
      <KivText style={TextStyles.t12NT3}>09:30</KivText>
      <StatusPill text="待诊" color={Colors.G2} />
    </View>
    <View style={{ position: "absolute", left: Sizes.dp68, right: 0, bottom: 0 }}>
      <DividerLine />
    </View>
  </View>
);

/**
 * The price is text and is shown as given, so the caller formats it.
 */
const ItemRow = ({ name, price }: { name: string; price: string }): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, height: Sizes.dp44 }}>
    <KivText style={TextStyles.t16NT1}>{name}</KivText>
    <KivText style={TextStyles.t16NT1}>{price}</KivText>
  </View>
);

/**
 * The list needs a fixed height to scroll within the page. At dp213 three rows of 68 take 204, and
 * the edge of a fourth shows that there is more. The total is typed in, not added up: 25, 80 and
 * 30 make the 135.00 in both the card header and the footer, and the footer also names the count
 * of 3, so a change to the items means changing these too. The group title comes from a holder
 * object whose createView is called directly, not from a component.
 */
export const ListsSection = (): ReactNode => (
  <PageGround>
    <View style={{ height: Sizes.dp213, backgroundColor: Colors.white }}>
      <KivListView dataSource={visits} renderRow={(name) => <VisitRow name={name} />} finished />
    </View>
    {new GroupTitleHolder({ title: "今天", topLine: true }).createView()}
    <KivBasePanel
      panelStyle={{ marginTop: Sizes.dp8, marginHorizontal: Sizes.dp8 }}
      contentStyle={{ paddingHorizontal: Sizes.dp12, paddingBottom: Sizes.dp12 }}
    >
      <KivCardHeader title="检查治疗">
        <KivText style={TextStyles.t14NT2}>¥135.00</KivText>
      </KivCardHeader>
      <KivCollapse showCount>
        <ItemRow name="血常规" price="25.00" />
        <ItemRow name="针灸" price="80.00" />
        <ItemRow name="拔罐" price="30.00" />
      </KivCollapse>
    </KivBasePanel>
    <GroupDivider borderLine />
    <View style={{ padding: Sizes.dp16, backgroundColor: Colors.white }}>
      <KivMoreText style={TextStyles.t14NT2}>
        反复咳嗽两周，夜间加重，痰少而黏，咽干，无发热，服用止咳糖浆后未见好转
      </KivMoreText>
    </View>
    <CardFooter leftTitle="共3项" rightTitle="合计 ¥135.00" />
    <GradualChangeDividerLine />
    <DashedDividerLine lineMargin={Sizes.dp8} color={Colors.P1} />
  </PageGround>
);
