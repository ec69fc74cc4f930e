/** Data manager of the token-coin event, without UI. */
import "./token_data";
