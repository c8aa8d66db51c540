using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Services.Base;

/// <summary>The base class of the studio's services, with a logger, settings and a status.</summary>
public abstract class AbstractService
{
    protected readonly Logger logger;
    protected readonly ISubContextDef? contextDef;

    /// <param name="contextDef">The settings of the service, which are validated before it awakes.</param>
    /// <param name="errorMap">The error messages of the service by code. Each code can be registered only once per process.</param>
    protected AbstractService(ISubContextDef? contextDef = null, Dictionary<int, string>? errorMap = null)
    {
        logger = Logger.Factory.Create(GetType());
        this.contextDef = contextDef;
        if (errorMap is { Count: > 0 })
        {
            VXErrorRepository.RegisterError(errorMap);
        }
    }

    public ServiceStatus Status { get; protected set; }

    public void PreAwake()
    {
        Status = ServiceStatus.Awaking;
        InitSubContextDef();
    }

    public void PostAwake() => Status = ServiceStatus.Awake;

    public void PreStart() => Status = ServiceStatus.Starting;

    public void PostStart() => Status = ServiceStatus.Started;

    public void PreDestroy() => Status = ServiceStatus.Destroying;

    public void PostDestroy() => Status = ServiceStatus.Destroyed;

    private void InitSubContextDef()
    {
        if (contextDef == null)
        {
            return;
        }

        contextDef.Init();
        if (!contextDef.Validate(out var reason))
        {
            throw VXExceptionHelper.CreateException(VXCoreErrors.SdkSubContextCannotBeValidated, GetType(), [reason]);
        }
    }
}
