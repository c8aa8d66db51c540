using Vrelworks.Framework.Services.Qdk.Pallix;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>How the age gate asks, and whom it holds.</summary>
public partial class PallixUKAADCConfig : PallixDataAbstract
{
    /// <summary>Who may be this old at most is held.</summary>
    public virtual int MinAge => GetInt("min_age", 0);

    public virtual bool Show => GetBool("show", false);

    /// <summary>How long a stated age cannot be corrected, in seconds.</summary>
    public virtual int Cooldown => GetInt("cooldown", 0);

    public virtual AgeRanges? Ranges => GetCachedObject<AgeRanges>("ranges", null);

    public virtual string? Type => GetString("type", null);

    public virtual string? Version => GetString("version", null);

    public override string ToString() =>
        $"{nameof(PallixUKAADCConfig)}(Experiment={Experiment}, Variant={Variant}, MinAge={MinAge}, Show={Show}, Cooldown={Cooldown}, Ranges={Ranges}, "
        + $"Type={Type}, Version={Version})";
}
