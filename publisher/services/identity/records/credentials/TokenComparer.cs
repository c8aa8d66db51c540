namespace Quenza.Qdk.Services.Identity;

/// <summary>Compares the times and login methods of tokens.</summary>
internal static class TokenComparer
{
    public static bool AreEqual(DateTime first, DateTime second) => (ToUtc(first) - ToUtc(second)).Duration() <= TimeSpan.FromSeconds(1);

    public static bool AreEqual(IReadOnlySet<AuthenticationMethod>? first, IReadOnlySet<AuthenticationMethod>? second)
    {
        var methods = first ?? new HashSet<AuthenticationMethod>();
        return methods.SetEquals(second ?? new HashSet<AuthenticationMethod>());
    }

    private static DateTime ToUtc(DateTime time) => time.Kind == DateTimeKind.Local ? time.ToUniversalTime() : time;
}
