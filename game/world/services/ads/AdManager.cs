using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Orchado;

/// <summary>The rules by which advertisements are shown.</summary>
public class AdManager : AbstractService, IService
{
    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public void SetInitialOrderInterstitialCounter()
    {
    }

    public void ShowInterstitialFromOrder()
    {
    }
}
