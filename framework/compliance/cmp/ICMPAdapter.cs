using Vrelworks.Framework.Services.Persistence;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Speaks to one consent platform. Main thread only.</summary>
public interface ICMPAdapter : ICMPScreens
{
    event EventHandler<UpdateFeaturesEventArgs>? OnUpdateFeaturesAvailability;

    event EventHandler<TCStringEventArgs>? OnTCString;

    event EventHandler<bool>? OnInitialized;

    bool Supports { get; }

    bool ShouldCollectConsent { get; }

    bool IsInitialized { get; }

    void SetPersistencyService(IPersistencyService? persistencyService);

    /// <summary>Reads the game's settings, or says what is wrong with them.</summary>
    bool TrySetOptions(Settings context, out string? errorMessage);

    /// <summary>The player's decisions as the platform knows them now.</summary>
    bool TryGetConsent(out FeatureAvailabilityData data);

    /// <param name="onComplete">Told once, in any case and in time, whether the platform could be started.</param>
    void Initialize(Action<bool>? onComplete);

    void GetTCFString(Action<string?> onReceived);

    void DeleteAll();
}
