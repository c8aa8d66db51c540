namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the game's language.</summary>
public class QTrackGameLocale() : QTrackRecord<QTrackCount>(new("count.game_locale", "1.0.0") { Counter = "locale" })
{
    public enum EPhylum
    {
        GameUiLang = 0,
        GameboardLang = 1,
    }

    public string? Kingdom { set => Data.Kingdom = value; }

    public EPhylum Phylum { set => Data.Phylum = GetEnumText((int)value, "game_ui_lang", "gameboard_lang"); }
}
