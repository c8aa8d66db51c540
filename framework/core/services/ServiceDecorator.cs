using Vrelworks.Framework.Core.Exceptions;

namespace Vrelworks.Framework.Core.Services.Base;

/// <summary>Calls the life-cycle methods of a service and updates its status.</summary>
internal sealed class ServiceDecorator : IService
{
    private readonly IService _serviceToDecorate;
    private readonly AbstractService _serviceAsAbstractService;

    public ServiceDecorator(IService? service)
    {
        _serviceAsAbstractService = service as AbstractService ?? throw VXExceptionHelper.CreateException(
            VXCoreErrors.ServiceDeclarationError, $"Invalid service passed to ServiceDecorator: {service} ");
        _serviceToDecorate = service!;
    }

    public void Awake()
    {
        _serviceAsAbstractService.PreAwake();
        _serviceToDecorate.Awake();
        _serviceAsAbstractService.PostAwake();
    }

    public void Start()
    {
        _serviceAsAbstractService.PreStart();
        _serviceToDecorate.Start();
        _serviceAsAbstractService.PostStart();
    }

    public void Destroy()
    {
        _serviceAsAbstractService.PreDestroy();
        _serviceToDecorate.Destroy();
        _serviceAsAbstractService.PostDestroy();
    }

    public IService GetOriginalService() => _serviceToDecorate;

    public AbstractService GetAbstractService() => _serviceAsAbstractService;
}
