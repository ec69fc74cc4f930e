/** What the token-coin event knows without a screen. */
import "./token_data";
