using Quenza.Core.ErrorHandling;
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
        var given = default(MultiPreconditions);
        if (!given.CheckForFailure(ServicesPreconditions.HasUserOrInternalAuth(serviceClient, appAuthPlayerId)))
        {
            return Task.FromResult(ComplianceServiceUtils.Refuse<string>(given.AsPreconditionsResult()));
        }

        var pinKey = $"compliance_pin_{serviceClient.Settings!.QuenzaAppId}_{appAuthPlayerId ?? serviceClient.Session!.PlayerId}";
        var timeKey = $"{pinKey}_timestamp";
        if (preferences.HasKey(pinKey) && preferences.HasKey(timeKey))
        {
            Log<CompliancePinCache>.Trace("cached pin found, checking if expired");
            var age = TimeUtil.CurrentDateTime() - TimeUtil.TimestampToDateTime(preferences.GetLong(timeKey));

            // After the clock was set back, nobody knows how old the pin is.
            if (age >= TimeSpan.Zero && age < CacheTimeSpanMax)
            {
                Log<CompliancePinCache>.Trace("non-expired pin, recovering");
                return Task.FromResult(Result<string, ComplianceErrorData>.Success(preferences.GetString(pinKey)));
            }
        }

        Log<CompliancePinCache>.Trace("expired or missing cached pin, fetching fresh");
        return complianceService.PlayerGeneratePin(appAuthPlayerId).CallbackOrForwardErrors(ended =>
        {
            if (!ended.Result.IsSuccessful)
            {
                return Result<string, ComplianceErrorData>.Error(ended.Result.ErrorInfo);
            }

            Log<CompliancePinCache>.Trace("successful pin generation, caching");
            var pin = ended.Result.SuccessValue.Pin!;
            preferences.SetString(pinKey, pin);
            preferences.SetLong(timeKey, TimeUtil.CurrentTimestamp());
            preferences.Save();
            return Result<string, ComplianceErrorData>.Success(pin);
        });
    }
}
