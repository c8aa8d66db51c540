namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that the player earned or spent an in-game currency.</summary>
public class QTrackGameEconomy() : QTrackEconomyRecord(new("economy.game_economy", "1.0.2"))
{
    public enum ECurrencyFlow
    {
        Paid = 0,
        Free = 1,
        Mixed = 2,
    }

    public string? Action { set => Data.Kingdom = value; }

    public long? AggregatePaidEndingBalance { set => Data.Amount4 = value; }

    public long? AggregatePaidStartingBalance { set => Data.Amount3 = value; }

    public long? AggregateTotalEndingBalance { set => Data.Currency4 = ToText(value); }

    public long? AggregateTotalStartingBalance { set => Data.Currency3 = ToText(value); }

    public long? Amount { set => Data.Amount1 = value; }

    public string? Currency { set => Data.Currency1 = value; }

    public ECurrencyFlow CurrencyFlow { set => Data.CurrencyFlow = GetEnumText((int)value, "paid", "free", "mixed"); }

    public long? PaidAmountIfMixedSpend { set => Data.Amount2 = value; }

    public long? Family { set => Data.Family = ToText(value); }

    public string? GameCurrencyCategory { set => Data.Currency2 = value; }

    public long? Genus { set => Data.Genus = ToText(value); }

    public string? SourceId { set => Data.Class = value; }

    public string? SourceType { set => Data.Phylum = value; }

    public string? Subdivision { set => Data.Subdivision = value; }
}
