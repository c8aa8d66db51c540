namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that the player earned or spent a currency shared between platforms.</summary>
public class QTrackGameEconomyXplay() : QTrackEconomyRecord(new("economy.game_economy_xplay", "1.0.0"))
{
    public enum ECurrencyFlow
    {
        Paid = 0,
        Free = 1,
        Mixed = 2,
    }

    public enum ESubdivision
    {
        Unknown = 0,
        Nintendo = 1,
        Mobile = 2,
        Xbox = 3,
        Playstation = 4,
        Steam = 5,
        WindowsStore = 6,
    }

    public string? Action { set => Data.Kingdom = value; }

    public long? Amount { set => Data.Amount1 = value; }

    public string? Currency { set => Data.Currency1 = value; }

    public ECurrencyFlow CurrencyFlow { set => Data.CurrencyFlow = GetEnumText((int)value, "paid", "free", "mixed"); }

    public long? PaidAmountIfMixedSpend { set => Data.Amount2 = value; }

    public long? SubdivisionPaidEndingBalance { set => Data.Amount4 = value; }

    public long? SubdivisionPaidStartingBalance { set => Data.Amount3 = value; }

    public long? SubdivisionTotalEndingBalance { set => Data.Currency4 = ToText(value); }

    public long? SubdivisionTotalStartingBalance { set => Data.Currency3 = ToText(value); }

    public long? Family { set => Data.Family = ToText(value); }

    public string? GameCurrencyCategory { set => Data.Currency2 = value; }

    public long? Genus { set => Data.Genus = ToText(value); }

    public string? SourceId { set => Data.Class = value; }

    public string? SourceType { set => Data.Phylum = value; }

    public ESubdivision Subdivision
    {
        set => Data.Subdivision = GetEnumText(
            (int)value,
            "unknown", "nintendo", "mobile", "xbox", "playstation", "steam", "windows_store");
    }
}
