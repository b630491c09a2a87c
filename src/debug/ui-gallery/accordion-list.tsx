import { View } from "@host";
import type { ComponentType, ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ButtonsSection } from "./buttons-section";
import { ChartSection } from "./chart-section";
import { ChoicesSection } from "./choices-section";
import { DialogsSection } from "./dialogs-section";
import { EmptySection } from "./empty-section";
import { FiltersSection } from "./filters-section";
import { FoundationsSection } from "./foundations-section";
import { GoodsPagesSection } from "./goods-pages-section";
import { InputsSection } from "./inputs-section";
import { ListsSection } from "./lists-section";
import { LongPagesSection } from "./long-pages-section";
import { MarksSection } from "./marks-section";
import { MedicineSection } from "./medicine-section";
import { MenusSection } from "./menus-section";
import { PackageSection } from "./package-section";
import { PicturesSection } from "./pictures-section";
import { RecordsSection } from "./records-section";
import { RowsSection } from "./rows-section";
import { SheetsSection } from "./sheets-section";
import { TabsSection } from "./tabs-section";
import { TimeSection } from "./time-section";

const sections: [title: string, section: ComponentType][] = [
  ["颜色与文字", FoundationsSection],
  ["图标与图片", PicturesSection],
  ["按钮", ButtonsSection],
  ["菜单与底部栏", MenusSection],
  ["状态与角标", MarksSection],
  ["选择", ChoicesSection],
  ["标签页", TabsSection],
  ["设置行", RowsSection],
  ["输入与键盘", InputsSection],
  ["地区与用药", MedicineSection],
  ["牙位、附件与选人", RecordsSection],
  ["日期与时间", TimeSection],
  ["搜索与筛选", FiltersSection],
  ["列表与卡片", ListsSection],
  ["提示与对话框", DialogsSection],
  ["弹层", SheetsSection],
  ["项目与药品", GoodsPagesSection],
  ["图表与留白", ChartSection],
  ["没有内容", EmptySection],
  ["大量数据", LongPagesSection],
  ["移动组件包", PackageSection],
];

/** The UI components by kind. A tap on a title shows or hides them. */
export class AccordionList extends BaseComponent {
  private readonly open = new Set<string>();

  private toggle(title: string): void {
    if (!this.open.delete(title)) this.open.add(title);
    this.requestRender();
  }

  override render(): ReactNode {
    return sections.map(([title, Section]) => {
      const isOpen = this.open.has(title);
      return (
        <View key={title} style={KIVStyles.bottomLine}>
          <KivView style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp48 }} onClick={() => this.toggle(title)}>
            <KivText style={[TextStyles.t16MT1, { flex: 1 }]}>{title}</KivText>
            <IconFontView name={isOpen ? "arrow-up-big" : "arrow-down-big"} size={Sizes.dp16} color={Colors.P1} />
          </KivView>
          {isOpen && (
            <View style={{ paddingBottom: Sizes.dp16 }}>
              <Section />
            </View>
          )}
        </View>
      );
    });
  }
}
