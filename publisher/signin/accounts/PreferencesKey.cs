namespace Quenza.Authentication.Impl;

internal static class PreferencesKey
{
    /// <summary>Returns the preference key for the data of one app.</summary>
    public static string ForApp(string prefix, string appId) => $"{prefix}_{appId}";
}
