/*
 * Turns a model tree into the engine's node data and stores it in one bundle together with its
 * meshes. Write lists the nodes first, then converts them from the root down; meshes are stored as
 * they are met, and fields that hold nodes or names become references. The tree itself is stored
 * last. Controllers need a call of their own, with the same folder as the template that refers to
 * them.
 */
using System.Numerics;
using Tavrin.Engine;
using Tavrin.Protocol;

namespace Tavrin.Content.Models;

/// <summary>Writes models as the engine's node trees, their meshes and controllers beside them in the same bundle.</summary>
public sealed class TemplateWriter(PieceBuild build, string bundle)
{
    /// <summary>Materials ship with the game, so that meshes of all bundles share them and can be merged.</summary>
    public static string MaterialPath(string name) => "Race/Materials/" + name;

    /// <param name="folder">Where the template's own meshes go; the template itself is written to folder + ".prefab".</param>
    public void Write(string folder, ModelNode root)
    {
        // References between nodes are positions in this list: the root is 0 and each parent comes
        // before its children. The tree must not change until Convert is done.
        var nodes = root.All().ToList();
        var names = new HashSet<string>();
        NodeData Convert(ModelNode node)
        {
            var data = new NodeData
            {
                Name = node.Name,
                Position = node.Position,
                Rotation = node.Rotation,
                Scale = node.Scale,
                IsActive = node.IsActive,
                Layer = node.Layer == "" ? 0 : SceneLayers.Find(node.Layer),
            };
            // A low mesh is written only beside a full one, while a contact mesh needs neither.
            if (node.Mesh != null)
            {
                data.Add("MeshFilter").With("m_mesh", Asset(node.Name, ".mesh", node.Mesh));
                data.Add("MeshRenderer").With("m_materials", new object[] { Material(node.Material) });
                if (node.LowMesh != null)
                    data.Add("LowDetailMesh").With("m_mesh", Asset(node.Name + "_low", ".mesh", node.LowMesh));
            }
            if (node.Contact != null)
                data.Add("MeshCollider").With("Mesh", Asset(node.Name, ".mesh", node.Contact));
            foreach (NodePart part in node.Parts)
            {
                ComponentData component = data.Add(part.Type);
                foreach ((string? name, object? value) in part.Fields)
                    component.With(name, Value(value));
            }
            foreach (ModelNode child in node.Children)
                data.Children.Add(Convert(child));
            return data;
        }
        AssetRef Asset(string name, string ending, ModelMesh mesh)
        {
            // Nodes may share a name, but paths must differ: a second mesh called catch becomes
            // catch2, a third catch3. A node with both a mesh and a contact mesh uses up two names
            // in this way.
            string unique = name;
            for (int i = 2; !names.Add(unique + ending); i++)
                unique = name + i;
            string path = $"{folder}/{unique}{ending}";
            build.Bundle(bundle, path, ToEngine(mesh));
            return new AssetRef(path);
        }
        // Groups and arrays are converted element by element, so nodes inside them are resolved
        // too; null and plain values pass unchanged. A node must belong to this tree, as IndexOf
        // gives -1 for any other.
        object? Value(object? value) =>
            value switch
            {
                ModelNode node => new NodeRef(nodes.IndexOf(node)),
                TemplateRef template => new AssetRef($"{folder}/{template.Name}.prefab"),
                ControllerRef controller => new AssetRef($"{folder}/{controller.Name}.controller"),
                DataRef data => new AssetRef(data.Path),
                FieldGroup group => new StructData([.. group.Fields.Select(f => (f.Name, Value(f.Value)))]),
                FieldGroup[] groups => groups.Select(g => Value(g)).ToArray(),
                ModelNode[] many => many.Select(n => Value(n)).ToArray(),
                _ => value,
            };
        // A name with a slash is a path of its own; a plain one such as parts means a shared
        // material.
        AssetRef Material(string name) => new(name.Contains('/') ? name + ".material" : MaterialPath(name));
        build.Bundle(bundle, folder + ".prefab", Convert(root));
    }

    public void Controller(string folder, string name, AnimatorController controller) =>
        build.Bundle(bundle, $"{folder}/{name}.controller", controller);

    /// <summary>
    /// The lists keep the order of the vertices, because Indices points into all of them. A colour
    /// is one number with red in the lowest byte: red 1, green 2, blue 3 and alpha 255 give
    /// 0xFF030201. That alpha comes from the finish of the paint.
    /// </summary>
    public static Mesh ToEngine(ModelMesh mesh) =>
        new()
        {
            Positions = [.. mesh.Vertices.Select(v => v.Position)],
            Normals = [.. mesh.Vertices.Select(v => v.Normal)],
            Uvs = [.. mesh.Vertices.Select(v => v.Uv)],
            Extras = [.. mesh.Vertices.Select(v => new Vector2(v.Ambient, (int)v.Paint.Mark))],
            Colors =
            [
                .. mesh.Vertices.Select(v =>
                    v.Paint.Red | (uint)v.Paint.Green << 8 | (uint)v.Paint.Blue << 16 | (uint)Surface.Alpha(v.Paint.Finish) << 24
                ),
            ],
            Indices = mesh.Indices,
        };
}
