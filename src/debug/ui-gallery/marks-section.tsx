/*
 * Shows small marks side by side: status pills and tags, badges alone and on an icon, loading
 * views and attention animations. Apart from the animations, the samples are given fixed values.
 * Each animation has a tag whose taps are counted by its own Kept, and that count drives the
 * motion around the tag.
 */
import type { ReactNode } from "react";
import { AttentionType, attentionAnimation } from "@/base-ui/motion/attention";
import { KivMotion } from "@/base-ui/motion/kiv-motion";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { Badge, BadgeMark } from "@/base-ui/views/badge";
import { IconFontView } from "@/base-ui/views/icon-font";
import { LoadingView } from "@/base-ui/views/loading-view";
import { StatusPill, StatusTag } from "@/base-ui/views/status-mark";
import { Colors } from "@/theme/colors";
import { Kept, Sample } from "./sample";

/**
 * The Record type demands a name for each AttentionType, so a new member without one fails to
 * compile.
 */
const attentionNames: Record<AttentionType, string> = {
  flash: "闪烁",
  pulse: "脉动",
  shakeX: "横抖",
  shakeY: "竖抖",
  headShake: "摇头",
  heartBeat: "心跳",
  swing: "摆动",
  wobble: "晃动",
};

/**
 * For the animations, taps is both the key and the switch of KivMotion. At 0 the animation is
 * undefined, so the tags rest on opening. A tap makes it 1, and the changed key mounts a new
 * KivMotion with the animation. Without the key, a second tap would only update the mounted one.
 */
export const MarksSection = (): ReactNode => (
  <>
    <Sample label="接诊">
      <StatusPill text="草稿" color={Colors.B2} />
      <StatusPill text="待诊" color={Colors.G2} />
      <StatusPill text="已诊" />
      <StatusPill text="已退号" color={Colors.Y2} />
    </Sample>
    <Sample label="收费">
      <StatusTag text="待收费" color={Colors.Y2} />
      <StatusTag text="已收费" />
      <StatusTag text="已退费" color={Colors.R2} />
      <StatusTag text="医保" color={Colors.mainColor} />
    </Sample>
    <Sample label="角标">
      <BadgeMark value={3} />
      <BadgeMark value={12} />
      <BadgeMark value={120} />
      <BadgeMark value="" />
    </Sample>
    <Sample label="肩上角标">
      <Badge value={7}>
        <IconFontView name="my_message" />
      </Badge>
      <Badge value="">
        <IconFontView name="Me" />
      </Badge>
    </Sample>
    <Sample label="加载">
      <LoadingView color={Colors.mainColor} />
      <LoadingView size={16} color={Colors.T4} />
    </Sample>
    <Sample label="提醒动画">
      {Object.values(AttentionType).map((type) => (
        <Kept key={type} value={0}>
          {(taps, keep) => (
            <KivMotion key={taps} animation={taps > 0 ? attentionAnimation(type) : undefined}>
              <KivTag text={attentionNames[type]} onClick={() => keep(taps + 1)} />
            </KivMotion>
          )}
        </Kept>
      ))}
    </Sample>
  </>
);
