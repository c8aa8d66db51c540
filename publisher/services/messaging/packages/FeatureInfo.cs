namespace Quenza.Qdk.Services.Messaging;

/// <summary>The entry for the messaging service in the SDK's feature list.</summary>
public static class FeatureInfo
{
    public const string Id = "Messaging";
    public const string Name = "Messaging";
    public const string Description = "The Messaging Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/messaging";
    public const string CategoryId = "Messaging";
    public const int Priority = 80;
    public const bool IsVisible = true;

    /// <summary>The IDs of the features that this feature requires.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["ServicesCommon"];
}
