using Nexo;
using Vrelworks.DataBinding.Core;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>Registers UI objects by ID, so that lessons can point to them.</summary>
public sealed class TutorialReferenceBinding : ComponentBinding, IValueSource
{
    public List<TutorialReference> references = [];

    private bool _isWritten;

    public void WriteInto(Context context)
    {
        _isWritten = true;
        foreach (var reference in references)
        {
            context.SetValue($"tutorialref.{reference.ID}", reference.sceneObject);
            EngineConsole.Log($"Tutorial SceneObject reference registered: {reference.ID}");
        }
    }

    /// <summary>Registers the objects if this component was created after the context, like the items of a list.</summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        if (!_isWritten && context != null)
        {
            WriteInto(context);
        }
    }
}
