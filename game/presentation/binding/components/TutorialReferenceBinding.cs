using Nexo;
using Vrelworks.DataBinding.Core;
using Vrelworks.Orchado;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>Names parts of the interface, so that lessons can point at them.</summary>
public sealed class TutorialReferenceBinding : Component, IValueSource
{
    public List<TutorialReference> references = [];

    public void WriteInto(Context context)
    {
        foreach (var reference in references)
        {
            context.SetValue($"tutorialref.{reference.ID}", reference.sceneObject);
            EngineConsole.Log($"Tutorial SceneObject reference registered: {reference.ID}");
        }
    }

    /// <summary>Counts for what is built when the tree stands already, such as the items of a list.</summary>
    protected override void OnCreated()
    {
        if (Object.GetInParents<Context>() is { IsActive: true } context)
        {
            WriteInto(context);
        }
    }
}
