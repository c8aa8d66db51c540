using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Services.Base;

/// <summary>The base of every studio service, with its logger, its settings and its status.</summary>
public abstract class AbstractService
{
    protected readonly Logger logger;
    protected readonly ISubContextDef? contextDef;

    /// <param name="contextDef">The service's settings, checked before it wakes.</param>
    /// <param name="errorMap">The service's own error codes; each can be registered once in a process.</param>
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
