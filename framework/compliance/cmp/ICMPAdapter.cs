using Vrelworks.Framework.Services.Persistence;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Connects the game to one consent platform. Must be used on the main thread.</summary>
public interface ICMPAdapter : ICMPScreens
{
    event EventHandler<UpdateFeaturesEventArgs>? OnUpdateFeaturesAvailability;

    event EventHandler<TCStringEventArgs>? OnTCString;

    event EventHandler<bool>? OnInitialized;

    bool Supports { get; }

    bool ShouldCollectConsent { get; }

    bool IsInitialized { get; }

    void SetPersistencyService(IPersistencyService? persistencyService);

    /// <summary>Reads the game's settings for the platform. If they are invalid, returns false and an error message.</summary>
    bool TrySetOptions(Settings context, out string? errorMessage);

    /// <summary>Gets the player's current consents from the platform. Returns false if the platform is not ready.</summary>
    bool TryGetConsent(out FeatureAvailabilityData data);

    /// <param name="onComplete">Called exactly once, within a time limit. Receives true if the platform was initialized.</param>
    void Initialize(Action<bool>? onComplete);

    void GetTCFString(Action<string?> onReceived);

    void DeleteAll();
}
