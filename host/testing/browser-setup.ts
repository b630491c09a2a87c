import "./afternoon";
import "@/common-base-module/extensions";
import "../fonts.css";
import "../toolkit/toolkit.css";
