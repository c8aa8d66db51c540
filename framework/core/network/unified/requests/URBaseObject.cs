using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Validation;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;

/// <summary>A record that is sent or received, and that can be validated.</summary>
public abstract class URBaseObject : SerializableBaseObject, IValidatable
{
    public virtual bool Validate() => Validate(out _);

    public virtual bool Validate(out string? errorMessage)
    {
        errorMessage = null;
        return true;
    }
}
