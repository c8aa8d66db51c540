namespace Quenza.Qdk.Services.Identity;

/// <summary>Compares the properties of tokens.</summary>
internal static class TokenComparer
{
    public static bool AreEqual(DateTime one, DateTime other) => (ToUtc(one) - ToUtc(other)).Duration() <= TimeSpan.FromSeconds(1);

    public static bool AreEqual(IReadOnlySet<AuthenticationMethod>? one, IReadOnlySet<AuthenticationMethod>? other)
    {
        var methods = one ?? new HashSet<AuthenticationMethod>();
        return methods.SetEquals(other ?? new HashSet<AuthenticationMethod>());
    }

    private static DateTime ToUtc(DateTime time) => time.Kind == DateTimeKind.Local ? time.ToUniversalTime() : time;
}
