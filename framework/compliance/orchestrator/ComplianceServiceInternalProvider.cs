using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Instruments;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The services that the components of the compliance service use.</summary>
public sealed record ComplianceServiceInternalProvider(
    IComplianceService? Parent,
    Settings? Context,
    IPersistencyService Persistency,
    IUserService User,
    IAnalyticsService Analytics,
    IKRVNCoreComplianceService CoreCompliance,
    ICMPService CMPService,
    IQidService QidService,
    IQApiService QApiService,
    IQdkService QdkService,
    IPallixPrefetchService PallixPrefetchService,
    IInstrumentsService? Instruments)
{
    /// <summary>Throws an exception if a service or the settings are missing.</summary>
    public void Validate()
    {
        if (Context == null)
        {
            throw VXExceptionHelper.CreateException(
                VXCoreErrors.ParametersNullOrCannotBeValidated, GetType(), [nameof(ComplianceServiceInternalProvider)]);
        }

        ServiceUtils.CheckPreloadedDependency(Persistency);
        ServiceUtils.CheckPreloadedDependency(User);
        ServiceUtils.CheckPreloadedDependency(Analytics);
        ServiceUtils.CheckPreloadedDependency(CoreCompliance);
        ServiceUtils.CheckPreloadedDependency(CMPService);
        ServiceUtils.CheckPreloadedDependency(QidService);
        ServiceUtils.CheckPreloadedDependency(QApiService);
        ServiceUtils.CheckPreloadedDependency(QdkService);
        ServiceUtils.CheckPreloadedDependency(PallixPrefetchService);
    }
}
