import "./gamedata_mail";
import "./mail_content";
import "./mail_item";
import "./mail_detail_item";
import "./mail_window";
import "./mail_detail_window";
