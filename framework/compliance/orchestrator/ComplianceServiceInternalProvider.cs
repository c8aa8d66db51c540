using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Instruments;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The services that all parts of the compliance service share.</summary>
public sealed class ComplianceServiceInternalProvider
{
    public IComplianceService? Parent { get; init; }

    public required Settings? Context { get; init; }

    public required IPersistencyService Persistency { get; init; }

    public required IUserService User { get; init; }

    public required IAnalyticsService Analytics { get; init; }

    public required IKRVNCoreComplianceService CoreCompliance { get; init; }

    public required ICMPService CMPService { get; init; }

    public required IQidService QidService { get; init; }

    public required IQApiService QApiService { get; init; }

    public required IQdkService QdkService { get; init; }

    public required IPallixPrefetchService PallixPrefetchService { get; init; }

    public IInstrumentsService? Instruments { get; init; }

    /// <summary>Throws when something is missing.</summary>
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
