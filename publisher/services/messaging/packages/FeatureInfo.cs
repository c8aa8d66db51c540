namespace Quenza.Qdk.Services.Messaging;

/// <summary>How the messaging service presents itself as a feature.</summary>
public static class FeatureInfo
{
    public const string Id = "Messaging";
    public const string Name = "Messaging";
    public const string Description = "The Messaging Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/messaging";
    public const string CategoryId = "Messaging";
    public const int Priority = 80;
    public const bool IsVisible = true;

    /// <summary>Ids of the features that this one needs.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["ServicesCommon"];
}
