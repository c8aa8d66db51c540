namespace Quenza.Qdk.Services.Identity;

/// <summary>How the identity service presents itself as a feature.</summary>
public static class FeatureInfo
{
    public const string Id = "Identities";
    public const string Name = "Identities";
    public const string Description = "The Identities Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/identities";
    public const string CategoryId = "";
    public const int Priority = 0;
    public const bool IsVisible = false;

    /// <summary>Ids of the features that this one needs.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["ServicesCommon"];
}
