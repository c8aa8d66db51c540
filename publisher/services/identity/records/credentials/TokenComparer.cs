namespace Quenza.Qdk.Services.Identity;

/// <summary>Checks whether two tokens have the same times and login methods. Times may differ by up to one second.</summary>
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
