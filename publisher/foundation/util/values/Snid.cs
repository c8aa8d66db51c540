/*
 * Wraps the number of an account system in a small value type and keeps a shared table,
 * NamesByValue, from numbers to names. The constructor registers the name, so the predefined
 * fields fill the table while the type is initialized. The static constructor then notes which
 * numbers are predefined, and a reset removes the others. Other code gets further IDs from
 * GetOrCreateSnid, which prefers the name in the table to the caller's. Equality, order and hash
 * code depend on the number alone.
 */
using System.Collections.Concurrent;
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;

namespace Quenza.Core.Util;

/// <summary>Identifies the social network or account system that a user ID belongs to ("social network ID").</summary>
/// <remarks>
/// Only the number is compared and sent to services. The name is for logs, and the first name registered for a number is final.
/// </remarks>
public readonly struct Snid : IEquatable<Snid>, IComparable<Snid>
{
    /// <summary>
    /// Must stay above the predefined fields. Static initializers run from top to bottom, and the
    /// constructor that those fields call needs this table.
    /// </summary>
    private static readonly ConcurrentDictionary<int, string> NamesByValue = [];

    public static readonly Snid Facebook = new(1, "Facebook");
    public static readonly Snid Twitter = new(13, "Twitter");
    public static readonly Snid Quenza = new(18, "Quenza");
    public static readonly Snid Email = new(19, "Email");
    public static readonly Snid GooglePlus = new(21, "GooglePlus");
    public static readonly Snid GoogleGames = new(39, "GoogleGames");
    public static readonly Snid Anonymous = new(24, "Anonymous");
    public static readonly Snid WindowsPhone = new(33, "WindowsPhone");
    public static readonly Snid AppleGameCenter = new(36, "AppleGameCenter");
    public static readonly Snid Steam = new(37, "Steam");
    public static readonly Snid AmazonGameCircle = new(38, "AmazonGameCircle");
    public static readonly Snid EmailLogin = new(40, "EmailLogin");
    /// <summary>
    /// Copies EmailLogin, so it has number 40 as well. It must stay below that field, or it would
    /// copy the default value with number 0.
    /// </summary>
    public static readonly Snid QuenzaLogin = EmailLogin;
    public static readonly Snid QisGameAccount = new(47, "QisGameAccount");
    public static readonly Snid QuenzaTelvar = new(48, "QuenzaTelvar");
    public static readonly Snid QisUserAccount = new(51, "QisUserAccount");
    public static readonly Snid SignInWithApple = new(54, "SignInWithApple");
    public static readonly Snid Line = new(56, "Line");
    public static readonly Snid SignInWithGoogle = new(65, "SignInWithGoogle");

    private readonly int _value;
    private readonly string? _name;

    static Snid()
    {
        // The static field initializers have run by now, so the table holds exactly the predefined
        // numbers.
        var predefined = NamesByValue.Keys.ToHashSet();
        StaticState.OnReset(() =>
        {
            // Keys returns a snapshot, so entries can be removed during the loop.
            foreach (var added in NamesByValue.Keys.Except(predefined))
            {
                NamesByValue.TryRemove(added, out _);
            }
        });
    }

    private Snid(int value, string name)
    {
        NamesByValue.TryAdd(value, name);
        _value = value;
        _name = name;
    }

    public static explicit operator int(Snid snid) => snid._value;

    public static bool operator ==(Snid left, Snid right) => left._value == right._value;

    public static bool operator !=(Snid left, Snid right) => left._value != right._value;

    public static bool operator <(Snid left, Snid right) => left._value < right._value;

    public static bool operator >(Snid left, Snid right) => left._value > right._value;

    public static bool operator <=(Snid left, Snid right) => left._value <= right._value;

    public static bool operator >=(Snid left, Snid right) => left._value >= right._value;

    /// <summary>Returns the social network ID with this number. The name is registered only if the number has none yet.</summary>
    public static Snid GetOrCreateSnid(int value, string? name)
    {
        const string MissingNameMessage = "Null or Empty name argument when trying to create new Snid";
        // A registered name wins: for number 13, the result is named "Twitter" whatever the caller
        // passes.
        var snidName = NamesByValue.GetValueOrDefault(value) ?? name;
        if (!Preconditions.NotNullOrEmpty(snidName, MissingNameMessage))
        {
            Log<Snid>.Warn(MissingNameMessage);
            // The constructor registers this name too. After a call with an unknown number and no
            // name, later calls with a proper name still get "InvalidSnidName" until a reset.
            snidName = "InvalidSnidName";
        }

        return new Snid(value, snidName!);
    }

    public bool Equals(Snid other) => _value == other._value;

    public override bool Equals(object? obj) => obj is Snid other && Equals(other);

    public int CompareTo(Snid other) => _value.CompareTo(other._value);

    public override int GetHashCode() => _value;

    /// <summary>
    /// The default Snid bypasses the constructor, so it has number 0 and a null name, which becomes
    /// empty text here.
    /// </summary>
    public override string ToString() => _name ?? "";
}
