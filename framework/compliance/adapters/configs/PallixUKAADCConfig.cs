using Vrelworks.Framework.Services.Qdk.Pallix;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// The remote configuration of the age gate. Contains the age ranges that players can choose, and determines in which of them players are
/// too young to play.
/// </summary>
public partial class PallixUKAADCConfig : PallixDataAbstract
{
    public const string VariantGate = "UK_AADC_Gate";
    public const string VariantNoGate = "UK_AADC_No_Gate";
    public const string VariantNoAgeGate = "No_Age_Gate";
    public const string VariantCasinoGate = "AU_Casino_Gate";
    public const string VariantCasinoNoGate = "AU_Casino_No_gate";
    public const string TypeDate = "date";
    public const string TypeRange = "range";
    public const string TypeBinary = "binary";
    public const string TypeAge = "age";
    public const string KeyMinAge = "min_age";
    public const string KeyShow = "show";
    public const string KeyCooldown = "cooldown";
    public const string KeyRanges = "ranges";
    public const string KeyType = "type";
    public const string KeyVersion = "version";

    /// <summary>
    /// The minimum age to play. Because players select only an age range, everybody in a range that ends at or below this age is too young.
    /// </summary>
    public virtual int MinAge => GetInt(KeyMinAge, 0);

    public virtual bool Show => GetBool(KeyShow, false);

    /// <summary>How long players who are too young must wait before they can correct their age, in seconds.</summary>
    public virtual int Cooldown => GetInt(KeyCooldown, 0);

    public virtual AgeRanges? Ranges => GetCachedObject<AgeRanges>(KeyRanges, null);

    public virtual string? Type => GetString(KeyType, null);

    public virtual string? Version => GetString(KeyVersion, null);

    public override string ToString() =>
        $"{nameof(PallixUKAADCConfig)}(Experiment={Experiment}, Variant={Variant}, MinAge={MinAge}, Show={Show}, Cooldown={Cooldown}, Ranges={Ranges}, "
        + $"Type={Type}, Version={Version})";
}
