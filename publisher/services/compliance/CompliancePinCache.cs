using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Dodarido.Dedididaza.Impl;

/// <summary>Caches PINs in the preferences, which encrypt them.</summary>
public class CompliancePinCache(PreferencesBase preferences, ComplianceServiceBase complianceService, ServiceClientBase serviceClient)
    : CompliancePinCacheBase
{
    public static readonly TimeSpan CacheTimeSpanMax = TimeSpan.FromDays(7);

    /// <inheritdoc/>
    public override Task<Result<string, ComplianceErrorData>> Get(Pid? appAuthPlayerId = null)
    {
        var authenticationCheck = ServicesPreconditions.HasUserOrInternalAuth(serviceClient, appAuthPlayerId);
        if (!authenticationCheck)
        {
            return Task.FromResult(ComplianceServiceUtils.CreatePreconditionError<string>(authenticationCheck));
        }

        var appId = serviceClient.Settings!.QuenzaAppId;
        var playerId = appAuthPlayerId ?? serviceClient.Session!.PlayerId;
        var pinKey = $"compliance_pin_{appId}_{playerId}";
        var timeKey = $"{pinKey}_timestamp";

        var cachedPin = FindCachedPin(pinKey, timeKey);
        if (cachedPin != null)
        {
            return Task.FromResult(Result<string, ComplianceErrorData>.Success(cachedPin));
        }

        Log<CompliancePinCache>.Trace("expired or missing cached pin, fetching fresh");
        return complianceService.PlayerGeneratePin(appAuthPlayerId).CallbackOrForwardErrors(endedTask =>
        {
            var result = endedTask.Result;
            if (!result.IsSuccessful)
            {
                return Result<string, ComplianceErrorData>.Error(result.ErrorInfo);
            }

            var newPin = result.SuccessValue.Pin;
            if (string.IsNullOrEmpty(newPin))
            {
                return ComplianceServiceUtils.CreateError<string>("The response contains no PIN.");
            }

            Log<CompliancePinCache>.Trace("successful pin generation, caching");
            preferences.SetString(pinKey, newPin);
            preferences.SetLong(timeKey, TimeUtil.CurrentTimestamp());
            preferences.Save();
            return Result<string, ComplianceErrorData>.Success(newPin);
        });
    }

    private string? FindCachedPin(string pinKey, string timeKey)
    {
        if (!preferences.HasKey(pinKey) || !preferences.HasKey(timeKey))
        {
            return null;
        }

        Log<CompliancePinCache>.Trace("cached pin found, checking if expired");
        var age = TimeUtil.CurrentDateTime() - TimeUtil.TimestampToDateTime(preferences.GetLong(timeKey));

        // The age is negative if the system clock was set back. The actual age is then unknown, so the PIN is not used.
        if (age < TimeSpan.Zero || age >= CacheTimeSpanMax)
        {
            return null;
        }

        Log<CompliancePinCache>.Trace("non-expired pin, recovering");
        return preferences.GetString(pinKey);
    }
}
