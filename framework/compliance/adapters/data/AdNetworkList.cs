/*
 * Pairs the caller's network names with two fixed partner lists that are the same for every value.
 * Equality and hashing read only the caller's names, so the partner lists never affect a
 * comparison.
 */
namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// The ad networks that a consent covers. Two lists are equal if their <see cref="LocalNetworkList"/> contains the same networks in any
/// order.
/// </summary>
public readonly struct AdNetworkList(IReadOnlyList<string> localNetworkList) : IEquatable<AdNetworkList>
{
    private static readonly string[] PartnerNetworks =
    [
        "adcolony", "admob", "aerserv", "applovin", "baidu", "chartboost", "conversant", "doubleclick", "fyber", "inmobi", "ironsource",
        "mopub", "oath", "salesforce", "smaato", "tapjoy", "nexo", "vungle", "yeahmobi",
    ];

    private static readonly string[] MopubPartnerNetworks =
    [
        "adcolony", "applovin", "chartboost", "conversant", "facebook", "flurry", "ironsource", "lifestreet", "mobfox", "mobilecore",
        "onemobile", "tapjoy", "nexo", "vungle",
    ];

    /// <summary>
    /// A default struct skips the constructor and leaves the parameter null, which becomes an empty
    /// list here.
    /// </summary>
    public IReadOnlyList<string> LocalNetworkList => localNetworkList ?? [];

    public IReadOnlyList<string> PartnerNetworkList => PartnerNetworks;

    public IReadOnlyList<string> MopubPartnerNetworkList => MopubPartnerNetworks;

    public static bool operator ==(AdNetworkList left, AdNetworkList right) => left.Equals(right);

    public static bool operator !=(AdNetworkList left, AdNetworkList right) => !left.Equals(right);

    /// <summary>
    /// Sorting removes the order but keeps duplicates: [a, a] differs from [a].
    /// </summary>
    public bool Equals(AdNetworkList other) =>
        LocalNetworkList.Order(StringComparer.Ordinal).SequenceEqual(other.LocalNetworkList.Order(StringComparer.Ordinal));

    public override bool Equals(object? obj) => obj is AdNetworkList other && Equals(other);

    /// <summary>
    /// XOR gives the same hash in any order, as Equals requires. A repeated name cancels itself, so
    /// [a, a] hashes to 0 like an empty list.
    /// </summary>
    public override int GetHashCode() =>
        LocalNetworkList.Aggregate(0, static (hash, name) => hash ^ (name?.GetHashCode(StringComparison.Ordinal) ?? 0));
}
