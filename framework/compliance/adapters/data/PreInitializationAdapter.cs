using Nexo;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Determines the player's location, on which some policies depend.</summary>
public interface IPreInitializationAdapter : IComplianceAdapter
{
    /// <summary>Raised in the frame after each lookup, with null if the location is unknown.</summary>
    event EventHandler<LocationData?>? OnLocation;

    LocationData? LocationData { get; }

    void GetLocation();

    /// <summary>
    /// Calls the action with the player's location as soon as a lookup has finished, or immediately if the location is known. Returns
    /// whether the action was called immediately.
    /// </summary>
    bool WhenLocation(Action<LocationData?> onReceived);

    void SetDisableLocationRequestAtInitialization(bool value);
}

/// <inheritdoc cref="IPreInitializationAdapter"/>
public sealed class PreInitializationAdapter : ComplianceAdapterAbstract, IPreInitializationAdapter
{
    private bool _isRequestDisabled;

    public event EventHandler<LocationData?>? OnLocation;

    public LocationData? LocationData { get; private set; }

    public override void Initialize(Action<bool>? onComplete)
    {
        if (_isRequestDisabled)
        {
            logger.Warn("Location Request has been disabled on initialization.");
        }
        else
        {
            GetLocation();
        }

        // The initialization does not wait for the location.
        DoCompleteInitialization(isSuccess: true, onComplete);
    }

    /// <summary>
    /// Requests the player's location and raises <see cref="OnLocation"/> with the result. If the request fails, uses the location from an
    /// earlier request.
    /// </summary>
    public void GetLocation()
    {
        if (SunsetActivation.IsPhase2)
        {
            logger.Warn("Cannot check Location due to Sunset.");
            RaiseLocationReceived(null);
            return;
        }

        if (!PlatformLayer.IsInternetReachable())
        {
            logger.Warn("Internet is not reachable.");
            UseStoredLocation();
            return;
        }

        logger.Debug("Internet is reachable. Getting Location...");
        Services.QApiService.GetLocation(
            response =>
            {
                var location = new LocationData(NormalizeCode(response.CountryCode), NormalizeCode(response.Region));
                LocationData = location;
                logger.Debug("Location API success, CountryCode={0}, Region={1}", location.CountryCode, location.Region);
                Services.Persistency.SetString(
                    ComplianceServiceConsts.PersistencyLocationCache, RecordJson.Write(location), flush: true);
                RaiseLocationReceived(location);
            },
            error =>
            {
                logger.Warn("API Error: {0} {1}", error.ErrorType, error.ErrorMessage);
                UseStoredLocation();
            });
    }

    /// <returns>Whether the callback was called immediately.</returns>
    public bool WhenLocation(Action<LocationData?> onReceived)
    {
        if (LocationData != null)
        {
            onReceived(LocationData);
            return true;
        }

        void HandleLocation(object? sender, LocationData? location)
        {
            OnLocation -= HandleLocation;
            onReceived(location);
        }

        OnLocation += HandleLocation;
        return false;
    }

    public void SetDisableLocationRequestAtInitialization(bool value) => _isRequestDisabled = value;

    private static string? NormalizeCode(string? code) => code?.Trim().ToUpperInvariant();

    private void UseStoredLocation()
    {
        var storedLocation = ReadStoredLocation();
        if (storedLocation == null)
        {
            logger.Warn("Failed Location API.");
            RaiseLocationReceived(null);
            return;
        }

        logger.Warn("Failed Location API. Using local cache value");
        LocationData = storedLocation;
        RaiseLocationReceived(storedLocation);
    }

    private LocationData? ReadStoredLocation()
    {
        var json = Services.Persistency.GetString(ComplianceServiceConsts.PersistencyLocationCache, null);
        if (string.IsNullOrEmpty(json))
        {
            return null;
        }

        try
        {
            if (RecordJson.Read<LocationData?>(json) is { IsNotEmpty: true } location)
            {
                return location;
            }

            logger.Error($"Deserialization successful but data is not valid. Value: '{json}'");
            return null;
        }
        catch (JsonFormatException e)
        {
            logger.Error($"Could not deserialize the location. Exception Message: '{e.Message}', Value: '{json}'", e);
            return null;
        }
    }

    private void RaiseLocationReceived(LocationData? location) =>
        ComplianceInvokingUtils.InvokeOnNextFrame(() => OnLocation?.Invoke(this, location));
}
