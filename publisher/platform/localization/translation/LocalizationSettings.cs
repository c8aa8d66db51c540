namespace Quenza.Content.QLocalization;

public class LocalizationSettings
{
    /// <summary>The resource that lists the packages, with one base path per line.</summary>
    public string ManifestFile { get; set; } = "Localization/manifest";

    /// <summary>Whether a missing string is replaced by its key in square brackets.</summary>
    public bool MissingStringsReturnToken { get; set; } = true;
}
