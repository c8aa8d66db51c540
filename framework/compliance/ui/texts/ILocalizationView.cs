namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A view whose texts are updated when the language changes.</summary>
public interface ILocalizationView
{
    bool IsVisible { get; }

    void Localize(ILocalization localization);
}
