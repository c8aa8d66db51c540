namespace Quenza.Content.QLocalization;

public class LocalizationSettings
{
    /// <summary>The resource that lists the packages, one base path a line.</summary>
    public string ManifestFile { get; set; } = "Localization/manifest";

    /// <summary>Shows the key in square brackets where a text is missing, instead of nothing.</summary>
    public bool MissingStringsReturnToken { get; set; } = true;
}
