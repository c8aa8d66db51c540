namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Something with texts that follow the language.</summary>
public interface ILocalizationView
{
    bool IsVisible { get; }

    void Localize(ILocalization localization);
}
